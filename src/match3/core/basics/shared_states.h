#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/base/ordered.h"
#include "match3/core/basics/numbers.h"
#include "match3/core/basics/observable.h"
#include "match3/core/grid/grid_activity.h"

namespace match3 {

class IGrid;

// A yes or no about the whole board, recomputed once a frame from what kept the board busy: any flag of the mask, or
// exactly the target flags within it.
class GridActivityFlagDiscreteSignal {
public:
    GridActivityFlagDiscreteSignal(IGrid& grid, GridActivityFlags targetFlags, GridActivityFlags mask, bool any)
        : m_grid(grid), m_targetFlags(targetFlags), m_mask(mask), m_any(any) {}

    void Update();

    ObservableBool Value;

private:
    IGrid& m_grid;
    GridActivityFlags m_targetFlags;
    GridActivityFlags m_mask;
    bool m_any;
};

// A rule that belongs to all entities of a kind together. The first of them makes it, the others find it, and the grid
// updates it once a frame.
class ISharedState {
public:
    virtual ~ISharedState() = default;
    virtual const std::string& Name() const = 0;  // in a grid, only one state has this name
    // Goes one step on; true when the state need not be updated any more.
    virtual bool Update(Number dt) = 0;
};

class ISharedStateOwner {
public:
    virtual ~ISharedStateOwner() = default;
    virtual std::string Name() const = 0;
    virtual bool Valid() const = 0;
};

// A shared state with its owners. Owners that come or go while the state calls all of them are added or removed once it is done.
template <class T>
class SharedState : public ISharedState {
public:
    SharedState(bool pollForInvalidOwners, bool destroyIfNoOwners)
        : m_pollOwnerValidity(pollForInvalidOwners), m_destroyIfNoOwners(destroyIfNoOwners) {}

    void AddOwner(T& owner) {
        if (m_iteratingOwners) {
            if (std::erase(m_ownersToRemove, &owner) == 0) m_ownersToAdd.push_back(&owner);
            return;
        }
        m_owners.push_back(&owner);
        if (m_owners.size() == 1) OnFirstOwnerAdded();
    }

    void RemoveOwner(T& owner) {
        if (m_iteratingOwners) {
            if (std::erase(m_ownersToAdd, &owner) == 0) m_ownersToRemove.push_back(&owner);
            return;
        }
        if (m_owners.empty()) return;
        const auto found = std::find(m_owners.begin(), m_owners.end(), &owner);
        if (found != m_owners.end()) m_owners.erase(found);
        if (m_owners.empty()) OnLastOwnerRemoved();
    }

    bool HasOwners() const { return !m_owners.empty(); }

    // An error of one owner keeps nobody else from hearing.
    template <class Action>
    void IterateOwners(Action action) {
        m_iteratingOwners = true;
        for (std::size_t i = 0; i < m_owners.size(); ++i) engine::Guarded(typeid(*m_owners[i]), [&] { action(*m_owners[i]); });
        m_iteratingOwners = false;
        for (T* owner : std::exchange(m_ownersToRemove, {})) RemoveOwner(*owner);
        for (T* owner : std::exchange(m_ownersToAdd, {})) AddOwner(*owner);
    }

    bool Update(Number) override {
        if (m_pollOwnerValidity) PurgeInvalidOwners();
        return m_destroyIfNoOwners && !HasOwners();
    }

protected:
    virtual void OnFirstOwnerAdded() {}
    virtual void OnLastOwnerRemoved() {}

private:
    void PurgeInvalidOwners() {
        if (std::erase_if(m_owners, [](const T* owner) { return !owner->Valid(); }) > 0 && m_owners.empty()) OnLastOwnerRemoved();
    }

    std::vector<T*> m_owners;
    std::vector<T*> m_ownersToAdd;
    std::vector<T*> m_ownersToRemove;
    bool m_iteratingOwners = false;
    bool m_pollOwnerValidity;
    bool m_destroyIfNoOwners;
};

// A shared state that acts when its signal changes. The signal counts as false before the first update.
template <class T>
class SignalMonitoringSharedState : public SharedState<T> {
public:
    SignalMonitoringSharedState(std::string name, GridActivityFlagDiscreteSignal signal, bool pollForInvalidOwners, bool destroyIfNoOwners)
        : SharedState<T>(pollForInvalidOwners, destroyIfNoOwners), m_name(std::move(name)), m_signal(std::move(signal)) {}

    const std::string& Name() const override { return m_name; }
    bool SignalValue() const { return m_signal.Value.Value(); }

    bool Update(Number dt) override {
        if (SharedState<T>::Update(dt)) return true;
        m_signal.Update();
        if (SignalValue() != m_lastObservedSignalValue) {
            m_lastObservedSignalValue = SignalValue();
            OnSignalValueChanged(m_lastObservedSignalValue);
        }
        return false;
    }

protected:
    virtual void OnSignalValueChanged(bool) {}

private:
    std::string m_name;
    GridActivityFlagDiscreteSignal m_signal;
    bool m_lastObservedSignalValue = false;
};

class ILimboSharedStateOwner : public ISharedStateOwner {
public:
    virtual void OnSignalValueChanged(bool value) = 0;
};

// The board is in limbo while a match of the player's or a special runs its course. Blockers that alternate with it
// keep the player from interfering.
class LimboSharedState : public SignalMonitoringSharedState<ILimboSharedStateOwner> {
public:
    explicit LimboSharedState(IGrid& grid);

private:
    void OnSignalValueChanged(bool value) override;

    IGrid& m_grid;
    bool m_lockedInput = false;
};

// The shared states of one grid, each known by the type that it was first asked for as.
class GridSharedStates {
public:
    // The state of that type, and of that name when one is given. Without any of the type the maker, if there is one,
    // makes it; it must live as long as the match.
    template <class T>
    Maybe<T> TryGetSharedState(const std::function<Maybe<T>()>& factoryMethod, std::string_view withName = {}) {
        std::vector<ISharedState*>* const states = m_sharedStatesByType.Find(typeid(T));
        if (!states) {
            const Maybe<T> made = factoryMethod ? factoryMethod() : Maybe<T>();
            return made && TryRegister(typeid(T), *made) ? made : Maybe<T>();
        }
        for (ISharedState* state : *states) {
            if (withName.empty() || state->Name() == withName) return static_cast<T*>(state);
        }
        return {};
    }

    // All states of that type, in the order of their making.
    template <class T>
    std::vector<T*> GetSharedStates() const {
        std::vector<T*> found;
        if (const auto* states = m_sharedStatesByType.Find(typeid(T))) {
            for (ISharedState* state : *states) found.push_back(static_cast<T*>(state));
        }
        return found;
    }

    void UpdateStates(Number dt);

private:
    // Takes a state in; false when its name is taken.
    bool TryRegister(std::type_index type, ISharedState& state);

    engine::OrderedMap<std::type_index, std::vector<ISharedState*>> m_sharedStatesByType;
    engine::OrderedMap<std::string, ISharedState*> m_sharedStatesByName;
    std::vector<ISharedState*> m_orderedSharedStates;  // the states that still need updates
};

}  // namespace match3
