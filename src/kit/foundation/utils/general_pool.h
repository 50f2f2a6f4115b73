#pragma once

#include <memory>
#include <vector>

#include "engine/base/living.h"
#include "engine/base/ref.h"

namespace foundation {

class GeneralPoolItem;

class IGeneralPool {
public:
    virtual ~IGeneralPool() = default;
    // Takes an item back; does nothing for a free one or one of another pool.
    virtual void ReturnToPool(GeneralPoolItem& item) = 0;
};

// Something that a pool lends out: a particle effect, a flying coin.
class GeneralPoolItem : public engine::Living {
public:
    bool IsFree() const { return m_isFree; }
    void ReturnToPool() {
        if (m_ownerPool) m_ownerPool->ReturnToPool(*this);
    }

protected:
    // Called when the item comes back: it takes on its idle form.
    virtual void DerivedOnPooledItemReset() = 0;
    virtual void DerivedOnPooledItemAcquired() {}

private:
    template <class T>
    friend class GeneralPool;

    IGeneralPool* m_ownerPool = nullptr;
    bool m_isFree = true;
};

// A fixed number of items, all made at the start, so that lending one costs nothing. The pool owns them; what was
// returned last is lent first.
template <class T>
class GeneralPool : public IGeneralPool {
public:
    // Makes the items, at least one. `init(item, index)` prepares each.
    template <class Init>
    GeneralPool(int capacity, Init&& init) {
        for (int i = 0; i < std::max(capacity, 1); ++i) {
            T& item = *m_items.emplace_back(std::make_unique<T>());
            init(item, i);
            static_cast<GeneralPoolItem&>(item).m_ownerPool = this;
            Free(item);
        }
    }
    explicit GeneralPool(int capacity) : GeneralPool(capacity, [](T&, int) {}) {}
    GeneralPool(const GeneralPool&) = delete;
    GeneralPool& operator=(const GeneralPool&) = delete;

    int NumberFreeItems() const { return static_cast<int>(m_freeItems.size()); }

    // Lends an item; none when all are lent out.
    engine::Maybe<T> GetItem() {
        if (m_freeItems.empty()) return {};
        T& taken = *m_freeItems.back();
        m_freeItems.pop_back();
        GeneralPoolItem& item = taken;
        item.m_isFree = false;
        item.DerivedOnPooledItemAcquired();
        return taken;
    }

    void ReturnToPool(GeneralPoolItem& item) override {
        if (item.m_ownerPool == this && !item.m_isFree) Free(static_cast<T&>(item));
    }
    void ReturnAllToPool() {
        for (const auto& item : m_items) ReturnToPool(*item);
    }

private:
    void Free(T& returned) {
        GeneralPoolItem& item = returned;
        item.m_isFree = true;
        item.DerivedOnPooledItemReset();
        m_freeItems.push_back(&returned);
    }

    std::vector<std::unique_ptr<T>> m_items;
    std::vector<T*> m_freeItems;
};

}  // namespace foundation
