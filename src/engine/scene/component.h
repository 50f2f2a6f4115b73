#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>
#include <typeinfo>
#include <unordered_map>

#include "engine/base/living.h"
#include "engine/base/routine.h"
#include "engine/data/described.h"

namespace engine {

class AssetReader;
class Engine;
class SceneObject;

// One ability of a scene object: a picture, a button, a piece of the game. Its fields come from the template that
// the object is made of. A component that wants frames implements IUpdated, IFixedUpdated or ILateUpdated.
class Component : public Living, public Described {
public:
    SceneObject& Object() const { return *m_object; }
    // The services of the running game: time, input, assets, sound.
    Engine& GetEngine() const;

    bool IsEnabled() const { return m_isEnabled; }
    void SetEnabled(bool enabled);
    // Whether the component is enabled, on an object that is active with all its parents.
    bool IsActiveAndEnabled() const;

    // Steps the routine once now and then once a frame until it ends, is stopped, or the object is switched off. An
    // error ends it and is logged.
    std::shared_ptr<RoutineHandle> StartRoutine(Routine routine);

    // The component's turn: lower ones come first in every phase of a frame.
    virtual int OrderNumber() const { return 0; }

    // Called when the component's template has been read: reports what is wrong with the data as a whole.
    virtual void Check(AssetReader&) {}

protected:
    // Called once, when the fields are filled and the object first becomes active.
    virtual void OnCreated() {}
    // Called each time the component becomes active and enabled; and when that ends.
    virtual void OnEnabled() {}
    virtual void OnDisabled() {}
    // Called once, just before the component's first frame.
    virtual void OnStarted() {}
    // Called once at the end, if OnCreated ran.
    virtual void OnDestroyed() {}
    // Called after a clip has changed described fields of this component.
    virtual void OnFieldsAnimated() {}

private:
    friend class ClipBinding;
    friend class ComponentIndex;
    friend class SceneObject;
    friend class Stage;
    friend class Template;

    SceneObject* m_object = nullptr;
    bool m_isEnabled = true;
    bool m_isCreated = false;
    bool m_isRunning = false;  // between OnEnabled and OnDisabled
    bool m_isStarted = false;
    bool m_hostsRoutines = false;
    std::int64_t m_turn = 0;  // the component's place in every phase of a frame, by order number and then by creation
    std::size_t m_indexPlace = 0;
};

// The component as a T (a class or interface), or null. A search asks this of hundreds of components, so the answer is kept for
// each class: within a component of one class the T always stands at the same place.
template <class T>
T* ComponentAs(Component& component) {
    static std::unordered_map<const std::type_info*, std::optional<std::ptrdiff_t>> s_places;
    const auto [place, isNew] = s_places.try_emplace(&typeid(component));
    auto* const start = reinterpret_cast<std::byte*>(&component);
    if (isNew) {
        if (T* const found = dynamic_cast<T*>(&component)) place->second = reinterpret_cast<std::byte*>(found) - start;
    }
    return place->second ? reinterpret_cast<T*>(start + *place->second) : nullptr;
}

// Runs one call into a component. An error ends that call only: LogCurrentError writes it to the log, with the component's name.
void LogCurrentError(const Component& component, std::string_view call);
template <class Call>
bool Guarded(const Component& component, std::string_view name, Call&& call) {
    try {
        call();
        return true;
    } catch (...) {
        LogCurrentError(component, name);
        return false;
    }
}

class IUpdated {
public:
    virtual ~IUpdated() = default;
    virtual void OnUpdate() = 0;
};

class IFixedUpdated {
public:
    virtual ~IFixedUpdated() = default;
    virtual void OnFixedUpdate() = 0;
};

class ILateUpdated {
public:
    virtual ~ILateUpdated() = default;
    virtual void OnLateUpdate() = 0;
};

// Hears of the program as a whole; called for active components.
class IAppListener {
public:
    virtual ~IAppListener() = default;
    virtual void OnAppPaused(bool) {}
    virtual void OnAppFocused(bool) {}
    virtual void OnAppQuit() {}
};

}  // namespace engine
