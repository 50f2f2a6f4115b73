#pragma once

#include <memory>
#include <string>

#include "engine/base/list.h"

namespace framework {

class IFlowMessage;

// Decides which messages reach a flow state; the tutorial lets only the inputs of its present step through.
class IFlowMessageFilter {
public:
    virtual ~IFlowMessageFilter() = default;
    // Whether the message may pass.
    virtual bool Filter(const IFlowMessage& message) const = 0;
    virtual bool Invert() const = 0;
};

using FlowMessageFilterPtr = std::shared_ptr<const IFlowMessageFilter>;

// A filter with a test of its own, which can be inverted. Where it has a next filter, a message has to pass that one, too.
class ChainableFlowMessageFilter : public IFlowMessageFilter {
public:
    bool Filter(const IFlowMessage& message) const override;
    bool Invert() const override { return m_invert; }
    void SetInvert(bool invert) { m_invert = invert; }
    const FlowMessageFilterPtr& Chained() const { return m_chained; }
    void SetChained(FlowMessageFilterPtr chained) { m_chained = std::move(chained); }

protected:
    ChainableFlowMessageFilter(FlowMessageFilterPtr chained, bool invert) : m_chained(std::move(chained)), m_invert(invert) {}

    // The filter's own test, before it is inverted.
    virtual bool Matches(const IFlowMessage& message) const = 0;

private:
    FlowMessageFilterPtr m_chained;
    bool m_invert;
};

// Lets messages of a view's inputs pass.
class InputFlowMessageFilter : public ChainableFlowMessageFilter {
public:
    explicit InputFlowMessageFilter(FlowMessageFilterPtr chain = nullptr, bool invert = false)
        : ChainableFlowMessageFilter(std::move(chain), invert) {}

protected:
    bool Matches(const IFlowMessage& message) const override;
};

// Lets messages pass in whose text the pattern occurs.
class RegexFlowMessageFilter : public ChainableFlowMessageFilter {
public:
    // Throws when the pattern is no regular expression.
    explicit RegexFlowMessageFilter(std::string pattern, FlowMessageFilterPtr chain = nullptr, bool invert = false);
    ~RegexFlowMessageFilter() override;

    const std::string& Pattern() const { return m_pattern; }
    void SetPattern(std::string pattern);

protected:
    bool Matches(const IFlowMessage& message) const override;

private:
    class Expression;

    std::string m_pattern;
    std::unique_ptr<Expression> m_expression;
};

// Joins two filters; the second one is asked only where the first one leaves the answer open.
class LogicFlowMessageFilterBase : public IFlowMessageFilter {
public:
    bool Invert() const override { return m_invert; }

protected:
    LogicFlowMessageFilterBase(FlowMessageFilterPtr a, FlowMessageFilterPtr b, bool invert)
        : m_filterA(std::move(a)), m_filterB(std::move(b)), m_invert(invert) {}

    const FlowMessageFilterPtr m_filterA;
    const FlowMessageFilterPtr m_filterB;
    const bool m_invert;
};

class ORLogicFlowMessageFilter : public LogicFlowMessageFilterBase {
public:
    ORLogicFlowMessageFilter(FlowMessageFilterPtr a, FlowMessageFilterPtr b, bool invert = false)
        : LogicFlowMessageFilterBase(std::move(a), std::move(b), invert) {}
    bool Filter(const IFlowMessage& message) const override {
        return (m_filterA->Filter(message) || m_filterB->Filter(message)) != m_invert;
    }
};

class ANDLogicFlowMessageFilter : public LogicFlowMessageFilterBase {
public:
    ANDLogicFlowMessageFilter(FlowMessageFilterPtr a, FlowMessageFilterPtr b, bool invert = false)
        : LogicFlowMessageFilterBase(std::move(a), std::move(b), invert) {}
    bool Filter(const IFlowMessage& message) const override {
        return (m_filterA->Filter(message) && m_filterB->Filter(message)) != m_invert;
    }
};

class XORLogicFlowMessageFilter : public LogicFlowMessageFilterBase {
public:
    XORLogicFlowMessageFilter(FlowMessageFilterPtr a, FlowMessageFilterPtr b, bool invert = false)
        : LogicFlowMessageFilterBase(std::move(a), std::move(b), invert) {}
    bool Filter(const IFlowMessage& message) const override {
        return (m_filterA->Filter(message) != m_filterB->Filter(message)) != m_invert;
    }
};

// Holds filters by key, asked by ascending priority. A message passes when all let it pass; in an inverted list, when none does.
class FlowMessageFilterList : public IFlowMessageFilter {
public:
    explicit FlowMessageFilterList(bool invert = false) : m_invert(invert) {}

    // Adds a filter; a key that is taken is an error.
    void AddFilter(std::string key, FlowMessageFilterPtr filter, int priority);
    void RemoveFilter(const std::string& key);

    bool Filter(const IFlowMessage& message) const override;
    bool Invert() const override { return m_invert; }
    void SetInvert(bool invert) { m_invert = invert; }

private:
    struct OrderedFilter {
        std::string key;
        FlowMessageFilterPtr filter;
        int priority;
    };

    engine::List<OrderedFilter> m_filters;
    bool m_invert;
};

}  // namespace framework
