#pragma once

#include <algorithm>
#include <cstddef>
#include <initializer_list>
#include <string>
#include <vector>

#include "engine/base/log.h"

namespace engine {

[[noreturn]] inline void ThrowOutOfRange(std::size_t index, std::size_t count) {
    throw Error("Index " + std::to_string(index) + " is out of range: " + std::to_string(count) + " items");
}

// A vector that checks its indices and knows the everyday questions.
template <class T>
class List : public std::vector<T> {
public:
    using std::vector<T>::vector;

    decltype(auto) operator[](std::size_t index) {
        if (index >= this->size()) ThrowOutOfRange(index, this->size());
        return std::vector<T>::operator[](index);
    }
    decltype(auto) operator[](std::size_t index) const {
        if (index >= this->size()) ThrowOutOfRange(index, this->size());
        return std::vector<T>::operator[](index);
    }

    decltype(auto) front() { return (*this)[0]; }
    decltype(auto) front() const { return (*this)[0]; }
    decltype(auto) back() { return (*this)[this->size() - 1]; }
    decltype(auto) back() const { return (*this)[this->size() - 1]; }

    int Count() const { return static_cast<int>(this->size()); }
    void Add(T item) { this->push_back(std::move(item)); }
    bool Contains(const T& item) const { return IndexOf(item) >= 0; }

    // The first place of an equal item, or -1.
    int IndexOf(const T& item) const {
        const auto found = std::find(this->begin(), this->end(), item);
        return found == this->end() ? -1 : static_cast<int>(found - this->begin());
    }

    // Takes out the first equal item; false when there is none.
    bool Remove(const T& item) {
        const int index = IndexOf(item);
        if (index < 0) return false;
        RemoveAt(static_cast<std::size_t>(index));
        return true;
    }

    void RemoveAt(std::size_t index) {
        if (index >= this->size()) ThrowOutOfRange(index, this->size());
        this->erase(this->begin() + static_cast<std::ptrdiff_t>(index));
    }
};

}  // namespace engine
