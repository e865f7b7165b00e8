#pragma once

#include <algorithm>
#include <utility>
#include <vector>

// A list that grows. What its elements point to belongs to others, who free it.
template <class T>
class ArrayCollection {
public:
    int N() const { return static_cast<int>(elements_.size()); }

    T& operator[](int index) { return elements_[index]; }
    const T& operator[](int index) const { return elements_[index]; }

    auto begin() { return elements_.begin(); }
    auto end() { return elements_.end(); }
    auto begin() const { return elements_.begin(); }
    auto end() const { return elements_.end(); }

    // Cuts the list, or fills it up with a value.
    void SetSize(int n, const T& fill = T()) { elements_.resize(n, fill); }

    void AddToEnd(T value) { elements_.push_back(std::move(value)); }

    // The index of the first equal element, or -1.
    int FindEqual(const T& value) const
    {
        const auto found = std::find(begin(), end(), value);
        return found == end() ? -1 : static_cast<int>(found - begin());
    }

    void RemoveByIndex(int index) { elements_.erase(begin() + index); }

    // Removes the first equal element, if there is one.
    void Remove(const T& value)
    {
        if (const int index = FindEqual(value); index >= 0)
            RemoveByIndex(index);
    }

private:
    std::vector<T> elements_;
};
