#pragma once

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <memory>
#include <span>
#include <vector>

#include "engine/base/undo.h"
#include "services/inventory/inventory_base.h"

namespace inventory {

// What the player has seen arrive. A reward is credited to the real inventory at once, so that it can't be lost, and held back
// here by a transaction; the ceremony that shows it releases the amount bit by bit.
template <class Type, class Reason>
class DeferredInventory : public InventoryBase<Type, Reason> {
public:
    using RealInventory = InventoryBase<Type, Reason>;
    using Info = TransactionInfo<Reason>;

    // An amount that is held back: below 0 for a loss that isn't shown yet.
    class DeferredTransaction : public engine::Living, public std::enable_shared_from_this<DeferredTransaction> {
    public:
        DeferredTransaction(DeferredInventory& owner, std::string name, Type type, int value, Info info)
            : m_deferredInventory(owner), m_name(std::move(name)), m_type(type), m_value(value), m_info(std::move(info)) {}

        const std::string& Name() const { return m_name; }
        Type GetType() const { return m_type; }
        int Value() const { return m_value; }

        // Releases so much, whichever its sign. True when nothing is left; the transaction is then gone.
        bool Deduct(int amount) {
            const int before = m_value;
            const int released = std::min(std::abs(amount), std::abs(before));
            m_value -= before < 0 ? -released : released;
            const bool isDone = m_value == 0;
            if (amount != 0) m_deferredInventory.OnDeferredTransactionChanged(*this, before - m_value);
            if (isDone) m_deferredInventory.RemoveDeferredTransaction(*this);
            return isDone;
        }
        bool DeductAll() { return Deduct(m_value); }

    private:
        friend class DeferredInventory;

        DeferredInventory& m_deferredInventory;
        const std::string m_name;
        const Type m_type;
        int m_value;
        const Info m_info;
    };

    explicit DeferredInventory(RealInventory& realInventory) : m_realInventory(realInventory) {
        m_realInventory.AddDelegate({this, &DeferredInventory::OnRealInventoryChanged});
    }

    int GetQuantity(Type type) const override {
        int quantity = m_realInventory.GetQuantity(type);
        for (const auto& transaction : TransactionsOf(type)) quantity -= transaction->m_value;
        return quantity;
    }
    // This inventory only shows; just the real one can be changed.
    int SetQuantity(Type, int, const Info&) override { throw engine::Error("Only the real inventory can be changed"); }
    int ModifyQuantity(Type, int, const Info&) override { throw engine::Error("Only the real inventory can be changed"); }

    using TransactionPtr = std::shared_ptr<DeferredTransaction>;

    // Holds a change back. With `addToReal` it is made here, and counts as far as the real inventory takes it; with `merge` it
    // joins an earlier one of the same name and type. None when nothing changes.
    TransactionPtr TryCreateDeferredTransaction(std::string name, Type type, int delta, const Info& info, bool addToReal, bool merge) {
        if (addToReal) {
            const int before = m_realInventory.GetQuantity(type);
            m_suspendEvents = true;
            const engine::Undo resume([this] { m_suspendEvents = false; });
            delta = m_realInventory.ModifyQuantity(type, delta, info) - before;
        }
        if (delta == 0) return {};
        if (const auto present = merge ? TryGetDeferredTransaction(name, type) : nullptr) {
            present->m_value += delta;
            return present;
        }
        return m_deferredTransactions[type].emplace_back(std::make_shared<DeferredTransaction>(*this, std::move(name), type, delta, info));
    }

    TransactionPtr TryGetDeferredTransaction(std::string_view name, Type type) const {
        for (const auto& transaction : TransactionsOf(type)) {
            if (transaction->m_name == name) return transaction;
        }
        return {};
    }
    // All transactions of that name, type by type.
    std::vector<TransactionPtr> GetDeferredTransactionsWithName(std::string_view name) const {
        std::vector<TransactionPtr> found;
        for (const auto& [type, transactions] : m_deferredTransactions) {
            std::ranges::copy_if(transactions, std::back_inserter(found), [&](const auto& one) { return one->m_name == name; });
        }
        return found;
    }
    bool HasDeferredTransaction(const DeferredTransaction& wanted) const {
        return std::ranges::any_of(TransactionsOf(wanted.m_type), [&](const auto& present) { return present.get() == &wanted; });
    }

    // Ends a transaction. What it still held back is shown at once.
    void RemoveDeferredTransaction(DeferredTransaction& removed) {
        if (!HasDeferredTransaction(removed)) return;
        const TransactionPtr kept = removed.shared_from_this();
        auto& transactions = m_deferredTransactions.At(kept->m_type);
        std::erase(transactions, kept);
        if (transactions.empty()) m_deferredTransactions.Remove(kept->m_type);
        if (kept->m_value != 0) Notify(*kept, kept->m_value);
    }
    // Shows at once what is left of all transactions of that name. After DeductAll a transaction still tells what it held.
    void DeductAndRemoveAllDeferredTransactionsWithName(std::string_view name) {
        for (const TransactionPtr& transaction : GetDeferredTransactionsWithName(name)) transaction->DeductAll();
    }
    // Shows at once what is left of all transactions, as their owners may have forgotten them.
    void DeductAndRemoveAllDeferredTransactions() {
        const auto heldBack = m_deferredTransactions;
        for (const auto& [type, transactions] : heldBack) {
            for (const TransactionPtr& transaction : transactions) transaction->DeductAll();
        }
    }
    void RemoveAllDeferredTransactionsWithName(std::string_view name) {
        for (const TransactionPtr& transaction : GetDeferredTransactionsWithName(name)) RemoveDeferredTransaction(*transaction);
    }

private:
    std::span<const TransactionPtr> TransactionsOf(Type type) const {
        const auto* transactions = m_deferredTransactions.Find(type);
        return transactions ? std::span(*transactions) : std::span<const TransactionPtr>();
    }
    void Notify(const DeferredTransaction& transaction, int delta) {
        this->InvokeInventoryTypeChangedEvent(transaction.m_type, GetQuantity(transaction.m_type), delta, transaction.m_info);
    }
    void OnDeferredTransactionChanged(const DeferredTransaction& transaction, int delta) {
        if (HasDeferredTransaction(transaction)) Notify(transaction, delta);
    }
    void OnRealInventoryChanged(Type type, std::int64_t, std::int64_t delta, const Info& info) {
        if (!m_suspendEvents) this->InvokeInventoryTypeChangedEvent(type, GetQuantity(type), delta, info);
    }

    RealInventory& m_realInventory;
    engine::OrderedMap<Type, std::vector<TransactionPtr>> m_deferredTransactions;
    bool m_suspendEvents = false;
};

}  // namespace inventory
