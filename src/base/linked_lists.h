#pragma once

#include <type_traits>

// Lists whose nodes carry their own links. A list is a pointer to its first node, null when it is
// empty, and takes nodes of derived classes too. Nodes come from new; only KillFromList and
// WipeList delete them. Removing a node that is in no list does nothing.

// Singly linked, through Next.

template <class Node>
void AddToHead(Node*& head, std::type_identity_t<Node>* node)
{
    node->Next = head;
    head = node;
}

template <class Node>
void AddToEnd(Node*& head, std::type_identity_t<Node>* node)
{
    Node** link = &head;
    while (*link)
        link = &(*link)->Next;
    *link = node;
    node->Next = nullptr;
}

// Says whether the node was in the list. Its own link stays, so that a walk can go on from it.
template <class Node>
bool DeleteFromList(Node*& head, const std::type_identity_t<Node>* node)
{
    for (Node** link = &head; *link; link = &(*link)->Next) {
        if (*link == node) {
            *link = node->Next;
            return true;
        }
    }
    return false;
}

template <class Node>
void KillFromList(Node*& head, const std::type_identity_t<Node>* node)
{
    if (DeleteFromList(head, node))
        delete node;
}

template <class Node>
void WipeList(Node*& head)
{
    while (Node* node = head) {
        head = node->Next;
        delete node;
    }
}

template <class Node>
int ListLength(const Node* head)
{
    int length = 0;
    for (; head; head = head->Next)
        ++length;
    return length;
}

// Node 0 is the head. Null when the list is shorter.
template <class Node>
Node* NthNode(Node* head, int n)
{
    for (; head && n > 0; --n)
        head = head->Next;
    return head;
}

// The first node whose field has this value, or null: FindNodeByField(rooms, 7, &Room::Id).
template <class Node, class Value, class Field>
Node* FindNodeByField(Node* head, const Value& value, Field Node::*field)
{
    while (head && head->*field != value)
        head = head->Next;
    return head;
}

// Doubly linked, through Next and Prev, or through other links that are passed as members.

template <class Node>
Node* LastNode(Node* head, Node* Node::*next = &Node::Next)
{
    while (head && head->*next)
        head = head->*next;
    return head;
}

template <class Node>
void AddToDHead(
    Node*& head, std::type_identity_t<Node>* node, Node* Node::*next = &Node::Next,
    Node* Node::*prev = &Node::Prev)
{
    node->*next = head;
    node->*prev = nullptr;
    if (head)
        head->*prev = node;
    head = node;
}

template <class Node>
void AddToDEnd(
    Node*& head, std::type_identity_t<Node>* node, Node* Node::*next = &Node::Next,
    Node* Node::*prev = &Node::Prev)
{
    Node* const last = LastNode(head, next);
    node->*next = nullptr;
    node->*prev = last;
    (last ? last->*next : head) = node;
}

template <class Node>
void DeleteFromDList(
    Node*& head, std::type_identity_t<Node>* node, Node* Node::*next = &Node::Next,
    Node* Node::*prev = &Node::Prev)
{
    if (node->*prev)
        node->*prev->*next = node->*next;
    else if (head == node)
        head = node->*next;
    if (node->*next)
        node->*next->*prev = node->*prev;
    node->*next = node->*prev = nullptr;
}
