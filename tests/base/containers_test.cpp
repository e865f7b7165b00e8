#include "base/array_collection.h"
#include "base/hash_collections.h"
#include "base/linked_lists.h"

#include <gtest/gtest.h>

#include <initializer_list>
#include <string>
#include <vector>

namespace {

std::vector<int> Elements(const ArrayCollection<int>& collection)
{
    return {collection.begin(), collection.end()};
}

TEST(ArrayCollectionTest, KeepsItsOrder)
{
    ArrayCollection<int> numbers;
    for (const int number : {5, 6, 7, 6, 8})
        numbers.AddToEnd(number);
    EXPECT_EQ(numbers.FindEqual(6), 1);
    EXPECT_EQ(numbers.FindEqual(9), -1);

    numbers.Remove(9);
    numbers.Remove(6);
    numbers.RemoveByIndex(0);
    EXPECT_EQ(Elements(numbers), (std::vector{7, 6, 8}));

    numbers.SetSize(2);
    numbers.SetSize(4, 3);
    EXPECT_EQ(Elements(numbers), (std::vector{7, 6, 3, 3}));
}

TEST(HashCollectionsTest, HashesAreFixed)
{
    EXPECT_EQ(HashKey("ab"), 292u);
    EXPECT_EQ(HashKey("\xE9"), 233u);
    EXPECT_EQ(HashKey(std::string(33, 'a')), 0xFFFFFF9F); // only 32 bits stay
    EXPECT_EQ(HashKey(300), 302u);
    EXPECT_EQ(HashKey(-1), 0xFFFFFFFC);
}

TEST(AssociationListTest, NewestValueHidesOlderOnes)
{
    AssociationList<std::string, int, 117> values;
    values.SetDefaultValue(-1);
    std::string name = "dragon";
    values.Add(name, 1);
    values.Add(name, 2);
    name = "goblin"; // the list has its own copy
    EXPECT_EQ(values["dragon"], 2);
    EXPECT_EQ(values["Dragon"], -1);
    EXPECT_EQ(values[name], -1);

    values.Kill();
    EXPECT_EQ(values["dragon"], -1);
}

TEST(AssociationListTest, KeysAreSearchedInBucketOrder)
{
    AssociationList<uint32_t, char, 503> values;
    for (const uint32_t key : {9, 0, 500, 3}) // 0 and 500 share the first bucket
        values.Add(key, 'x');
    EXPECT_EQ(*values.Key('x'), 500u);
    EXPECT_EQ(values.Key('z'), nullptr);
}

uint32_t FirstByte(std::string_view text)
{
    return text.empty() ? 0 : text[0];
}

TEST(HashedArrayCollectionTest, NumbersRunThroughTheBuckets)
{
    HashedArrayCollection<std::string_view, FirstByte, 199> texts;
    for (const char* text : {"cat", "ant", "cow", "bee"})
        texts.Add(text);
    const char* const in_order[] = {"ant", "bee", "cat", "cow"};
    for (int number = 0; number < 4; ++number) {
        EXPECT_EQ(*texts.Find(number), in_order[number]);
        EXPECT_EQ(texts.FindEqual(in_order[number]), number);
    }
    EXPECT_EQ(texts.N(), 4);
    EXPECT_EQ(texts.Find(4), nullptr);
    EXPECT_EQ(texts.Find(-1), nullptr);
    EXPECT_EQ(texts.FindEqual("crow"), -1);
}

struct Node {
    int Id;
    Node* Next = nullptr;
    Node* Prev = nullptr;
};

std::vector<int> Ids(const Node* node, Node* Node::*next = &Node::Next)
{
    std::vector<int> ids;
    for (; node; node = node->*next)
        ids.push_back(node->Id);
    return ids;
}

TEST(LinkedListsTest, SinglyLinked)
{
    Node* list = nullptr;
    EXPECT_EQ(NthNode(list, 0), nullptr);
    for (const int id : {2, 3, 4})
        AddToEnd(list, new Node{id});
    AddToHead(list, new Node{1});
    EXPECT_EQ(Ids(list), (std::vector{1, 2, 3, 4}));
    EXPECT_EQ(ListLength(list), 4);
    EXPECT_EQ(NthNode(list, 2)->Id, 3);
    EXPECT_EQ(NthNode(list, 4), nullptr);
    EXPECT_EQ(FindNodeByField(list, 5, &Node::Id), nullptr);

    Node* const third = FindNodeByField(list, 3, &Node::Id);
    EXPECT_TRUE(DeleteFromList(list, third));
    EXPECT_FALSE(DeleteFromList(list, third));
    delete third;
    KillFromList(list, list);
    KillFromList(list, LastNode(list));
    EXPECT_EQ(Ids(list), std::vector{2});

    WipeList(list);
    EXPECT_EQ(list, nullptr);
}

TEST(LinkedListsTest, DoublyLinked)
{
    Node nodes[] = {{0}, {1}, {2}, {3}};
    Node* list = nullptr;
    for (const int id : {1, 2, 3})
        AddToDEnd(list, &nodes[id]);
    AddToDHead(list, &nodes[0]);

    const struct {
        int removed;
        std::vector<int> left, backwards;
    } cases[] = {
        {2, {0, 1, 3}, {3, 1, 0}},
        {0, {1, 3}, {3, 1}},
        {3, {1}, {1}},
        {1, {}, {}},
    };
    for (const auto& [removed, left, backwards] : cases) {
        DeleteFromDList(list, &nodes[removed]);
        EXPECT_EQ(Ids(list), left);
        EXPECT_EQ(Ids(LastNode(list), &Node::Prev), backwards);
    }
}

TEST(LinkedListsTest, LinksMayHaveOtherNames)
{
    struct Window {
        Window *NextSibling = nullptr, *PrevSibling = nullptr;
    } front, middle, back;
    constexpr auto next = &Window::NextSibling, prev = &Window::PrevSibling;
    Window* list = nullptr;
    AddToDEnd(list, &middle, next, prev);
    AddToDEnd(list, &back, next, prev);
    AddToDHead(list, &front, next, prev);
    DeleteFromDList(list, &middle, next, prev);
    EXPECT_EQ(list, &front);
    EXPECT_EQ(front.NextSibling, &back);
    EXPECT_EQ(back.PrevSibling, &front);
}

} // namespace
