#pragma once

#include <vector>

#include "engine/scene/routine_host.h"
#include "engine/scene/stage.h"

namespace engine {

// Runs the life-cycle handlers of components and knows whose turn it is in each phase of a frame.
class Stage::Schedule {
public:
    explicit Schedule(const FrameTime& time) : routines(time) {}

    // The next three functions are for the components of objects that have just become active or inactive, or are destroyed.
    void SwitchOn(std::vector<Component*>& components);
    void SwitchOff(std::vector<Component*>& components);
    void Destroy(std::vector<Component*>& components);

    // Enable and Disable do nothing for a component that is in that state already. Enable needs a created one, on an active object.
    void Enable(Component& component);
    void Disable(Component& component);

    // Starts all components that wait for their first frame, and those created by that.
    void StartNew();

    // The components that implement an interface, in the order of their turns.
    template <class T>
    class Phase {
    public:
        void Add(Component& component) {
            T* member = ComponentAs<T>(component);
            if (member) m_members.insert(Find(component), {component.m_turn, &component, member});
        }

        void Remove(Component& component) {
            const auto place = Find(component);
            if (place != m_members.end() && place->component == &component) m_members.erase(place);
        }

        // Calls each component. What is switched off meanwhile is left out; what is switched on has its turn next time.
        template <class Call>
        void Run(const char* name, Call&& call) {
            m_called = m_members;
            for (const Member& member : m_called) {
                if (member.component->m_isRunning) Guarded(*member.component, name, [&] { call(*member.target); });
            }
        }

    private:
        struct Member {
            std::int64_t turn;
            Component* component;
            T* target;
        };

        auto Find(const Component& component) {
            return std::lower_bound(m_members.begin(), m_members.end(), component.m_turn,
                                    [](const Member& member, std::int64_t turn) { return member.turn < turn; });
        }

        std::vector<Member> m_members;
        std::vector<Member> m_called;
    };

    Phase<IFixedUpdated> fixedUpdated;
    Phase<IUpdated> updated;
    Phase<ILateUpdated> lateUpdated;
    Phase<IAppListener> appListeners;
    RoutineHost routines;

private:
    void SortByTurn(std::vector<Component*>& components);

    std::vector<Component*> m_new;
    std::int64_t m_turns = 0;
};

}  // namespace engine
