#pragma once

#include <functional>

#include "engine/app/frame_time.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/flow/fs_base.h"

namespace presentation {

// Lets some seconds of game time pass and gives its place to the next state. No screen of this game needs such a pause.
class FSWaitDuration : public framework::FSBase {
public:
    using CreateFlowState = std::function<framework::FlowState&()>;

    FSWaitDuration(const engine::FrameTime& time, CreateFlowState createNextFlowState, float delaySeconds)
        : m_frameTime(time), m_createNextFlowState(std::move(createNextFlowState)), m_delaySeconds(delaySeconds) {}

protected:
    void StateEntry_Attaching() override {
        m_time = m_delaySeconds;
        FSBase::StateEntry_Attaching();
    }
    void StateUpdate_Active() override {
        FSBase::StateUpdate_Active();
        m_time -= m_frameTime.Delta();
        if (m_time > 0 || !m_createNextFlowState) return;
        Stack()->Swap(std::exchange(m_createNextFlowState, {})());
    }

private:
    const engine::FrameTime& m_frameTime;
    CreateFlowState m_createNextFlowState;  // makes the next state; empty once it has done so
    const float m_delaySeconds;
    float m_time = 0;
};

}  // namespace presentation
