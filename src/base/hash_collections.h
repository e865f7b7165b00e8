#pragma once

#include "base/array_collection.h"

#include <array>
#include <cstdint>
#include <forward_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

// Collections that find their entries by a hash. The hash is part of what they promise, because the
// order of the buckets shows.

inline uint32_t HashKey(std::string_view text)
{
    uint32_t hash = 0;
    for (const unsigned char byte : text)
        hash = 2 * hash + byte;
    return hash;
}

inline uint32_t HashKey(int32_t number)
{
    return uint32_t(number) + (number >> 7) + (number >> 17) + (number >> 23);
}

// Values by key. Keys are numbers or std::string: the list keeps its own copy of a text, and looks
// up any text without making one. What the values point to belongs to others.
template <class K, class V, int Buckets>
class AssociationList {
public:
    using KeyView = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, K>;

    // Hides earlier values of the same key.
    void Add(K key, V value)
    {
        auto& bucket = buckets_[HashKey(key) % Buckets];
        bucket.emplace_front(std::move(key), std::move(value));
    }

    // The key's newest value, or the default value.
    const V& operator[](KeyView key) const
    {
        for (const auto& [entry_key, value] : buckets_[HashKey(key) % Buckets]) {
            if (entry_key == key)
                return value;
        }
        return default_value_;
    }

    // The first key with this value: buckets in their order, in each the newest first. Null when
    // there is none.
    const K* Key(const V& value) const
    {
        for (const auto& bucket : buckets_) {
            for (const auto& entry : bucket) {
                if (entry.second == value)
                    return &entry.first;
            }
        }
        return nullptr;
    }

    void SetDefaultValue(V value) { default_value_ = std::move(value); }

    // Empties the list. The default value stays.
    void Kill() { buckets_ = {}; }

private:
    std::array<std::forward_list<std::pair<K, V>>, Buckets> buckets_;
    V default_value_{};
};

// Small values, such as std::string_view, numbered through from the first bucket to the last, in
// each bucket in the order in which they came. So a new value raises the numbers in all later
// buckets. What the values point to belongs to others.
template <class T, uint32_t (*Hash)(T), int Buckets>
class HashedArrayCollection {
public:
    int N() const
    {
        int count = 0;
        for (const auto& bucket : buckets_)
            count += bucket.N();
        return count;
    }

    void Add(T value) { buckets_[Hash(value) % Buckets].AddToEnd(value); }

    // Null when no value has this number.
    const T* Find(int number) const
    {
        for (const auto& bucket : buckets_) {
            if (number < bucket.N())
                return number < 0 ? nullptr : &bucket[number];
            number -= bucket.N();
        }
        return nullptr;
    }

    // The number of the first equal value, or -1.
    int FindEqual(T value) const
    {
        const int home = Hash(value) % Buckets;
        int number = buckets_[home].FindEqual(value);
        for (int i = 0; number >= 0 && i < home; ++i)
            number += buckets_[i].N();
        return number;
    }

    void Kill() { buckets_ = {}; }

private:
    std::array<ArrayCollection<T>, Buckets> buckets_;
};
