// OrderedMap: a dictionary that keeps the order in which its keys came. Look-up by hash; erasing keeps the order of the
// others. References to values stay valid until their entry is erased, also while others are added.
//
//   OrderedMap<std::string, int> ages;
//   ages["Lin"] = 17;                               // added or replaced; a replaced one keeps its place
//   if (int* age = ages.find("Lin")) ++*age;        // std::string keys are found by any text
//   for (auto& [name, age] : ages) ...
#pragma once

#include <cstddef>
#include <functional>
#include <initializer_list>
#include <iterator>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace platform {

namespace detail {
// What a key is looked up by: texts by view, so that no text is copied for it.
template <class K>
struct LookupKeyOf {
  using type = K;
};
template <class C>
struct LookupKeyOf<std::basic_string<C>> {
  using type = std::basic_string_view<C>;
};
template <class K>
using LookupKey = typename LookupKeyOf<K>::type;
}  // namespace detail

template <class K, class V, class Hash = std::hash<detail::LookupKey<K>>>
class OrderedMap {
  struct Node {
    template <class Key, class... A>
    Node(size_t hash, Key&& key, A&&... value)
        : hash(hash),
          entry(std::piecewise_construct, std::forward_as_tuple(std::forward<Key>(key)),
                std::forward_as_tuple(std::forward<A>(value)...)) {}
    Node *before = nullptr, *after = nullptr;  // in order
    Node* next = nullptr;                      // in the same bucket
    size_t hash;
    std::pair<const K, V> entry;
  };

  template <bool Const>
  class Iterator {
   public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = std::pair<const K, V>;
    using difference_type = ptrdiff_t;
    using reference = std::conditional_t<Const, const value_type&, value_type&>;
    using pointer = std::conditional_t<Const, const value_type*, value_type*>;

    Iterator() = default;
    explicit Iterator(Node* node) : node_(node) {}
    operator Iterator<true>() const { return Iterator<true>(node_); }
    reference operator*() const { return node_->entry; }
    pointer operator->() const { return &node_->entry; }
    Iterator& operator++() {
      node_ = node_->after;
      return *this;
    }
    Iterator operator++(int) {
      Iterator old = *this;
      ++*this;
      return old;
    }
    bool operator==(const Iterator&) const = default;

   private:
    friend class OrderedMap;
    Node* node_ = nullptr;
  };

 public:
  using key_type = K;
  using mapped_type = V;
  using value_type = std::pair<const K, V>;
  using Lookup = detail::LookupKey<K>;
  using iterator = Iterator<false>;
  using const_iterator = Iterator<true>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> entries) : OrderedMap() {
    for (const value_type& e : entries) set(e.first, e.second);
  }
  OrderedMap(const OrderedMap& other) : OrderedMap() {
    for (const value_type& e : other) set(e.first, e.second);
  }
  OrderedMap(OrderedMap&& other) noexcept { swap(other); }
  OrderedMap& operator=(OrderedMap other) noexcept {
    swap(other);
    return *this;
  }
  ~OrderedMap() { clear(); }
  void swap(OrderedMap& other) noexcept {
    std::swap(first_, other.first_);
    std::swap(last_, other.last_);
    std::swap(size_, other.size_);
    buckets_.swap(other.buckets_);
  }

  size_t size() const { return size_; }
  bool empty() const { return size_ == 0; }

  // The value, or nullptr when the key is not there.
  V* find(const Lookup& key) {
    Node* node = nodeOf(key, Hash()(key));
    return node ? &node->entry.second : nullptr;
  }
  const V* find(const Lookup& key) const { return const_cast<OrderedMap*>(this)->find(key); }
  bool contains(const Lookup& key) const { return find(key) != nullptr; }
  // The value, or `otherwise`.
  V get(const Lookup& key, V otherwise = V()) const {
    const V* found = find(key);
    return found ? *found : std::move(otherwise);
  }

  // The value; a new key is added at the end with an empty one.
  V& operator[](const Lookup& key) { return *add(key).first; }
  // Adds the key at the end, or gives it a new value at its old place.
  V& set(const Lookup& key, V value) {
    auto [place, isNew] = add(key);
    *place = std::move(value);
    return *place;
  }
  // Adds the key at the end with a value made from the arguments, unless it is there; tells whether it did.
  template <class... A>
  std::pair<V*, bool> add(const Lookup& key, A&&... value) {
    const size_t hash = Hash()(key);
    if (Node* node = nodeOf(key, hash)) return {&node->entry.second, false};
    if (size_ >= kLinear && size_ >= buckets_.size()) rehash();
    Node* node = new Node(hash, key, std::forward<A>(value)...);
    node->before = last_;
    (last_ ? last_->after : first_) = node;
    last_ = node;
    ++size_;
    if (!buckets_.empty()) link(node);
    return {&node->entry.second, true};
  }

  // False when the key was not there.
  bool erase(const Lookup& key) {
    Node* node = nodeOf(key, Hash()(key));
    if (node) remove(node);
    return node;
  }
  // Returns the entry after it.
  iterator erase(const_iterator at) {
    Node* after = at.node_->after;
    remove(at.node_);
    return iterator(after);
  }
  void clear() {
    while (first_) delete std::exchange(first_, first_->after);
    last_ = nullptr;
    size_ = 0;
    buckets_.clear();
  }

  iterator begin() { return iterator(first_); }
  iterator end() { return {}; }
  const_iterator begin() const { return const_iterator(first_); }
  const_iterator end() const { return {}; }
  // The entry that came first and last; there must be one.
  value_type& front() { return first_->entry; }
  value_type& back() { return last_->entry; }
  const value_type& front() const { return first_->entry; }
  const value_type& back() const { return last_->entry; }

  // The same entries in the same order.
  bool operator==(const OrderedMap& other) const {
    if (size_ != other.size_) return false;
    for (Node *a = first_, *b = other.first_; a; a = a->after, b = b->after)
      if (!(a->entry.first == b->entry.first && a->entry.second == b->entry.second)) return false;
    return true;
  }

 private:
  static constexpr size_t kLinear = 8;  // up to this size entries are compared one by one, without buckets

  Node* nodeOf(const Lookup& key, size_t hash) const {
    Node* node = buckets_.empty() ? first_ : buckets_[bucketOf(hash)];
    while (node && !(node->hash == hash && node->entry.first == key))
      node = buckets_.empty() ? node->after : node->next;
    return node;
  }
  // The hash of a number or pointer is itself, with all that repeats in it; the product spreads it.
  size_t bucketOf(size_t hash) const { return (hash * 0x9E3779B97F4A7C15u >> 32) & (buckets_.size() - 1); }
  void link(Node* node) {
    Node*& bucket = buckets_[bucketOf(node->hash)];
    node->next = bucket;
    bucket = node;
  }
  void rehash() {
    buckets_.assign(buckets_.empty() ? 4 * kLinear : buckets_.size() * 2, nullptr);
    for (Node* node = first_; node; node = node->after) link(node);
  }
  void remove(Node* node) {
    if (!buckets_.empty()) {
      Node** at = &buckets_[bucketOf(node->hash)];
      while (*at != node) at = &(*at)->next;
      *at = node->next;
    }
    (node->before ? node->before->after : first_) = node->after;
    (node->after ? node->after->before : last_) = node->before;
    --size_;
    delete node;
  }

  Node *first_ = nullptr, *last_ = nullptr;
  size_t size_ = 0;
  std::vector<Node*> buckets_;
};

}  // namespace platform
