/*
 * Carries a mode's key, its optional touch translator and its session. Key and translator come in
 * at construction, the session later through SetSession; a derived mode overrides the neutral
 * answers where it has work to do.
 */
#pragma once

#include <string>

#include "match3/core/session/session.h"

namespace match3 {

// A mode that does nothing yet: it can always start and always lets others take over.
class MatchGameSessionModeBase : public IMatchGameSessionMode {
public:
    MatchGameSessionModeBase(std::string key, Maybe<IGridInputCommandTranslator> translator)
        : m_key(std::move(key)), m_translator(translator) {}

    const std::string& Key() const override { return m_key; }
    Maybe<IGridInputCommandTranslator> GridInputCommandTranslator() const override { return m_translator; }
    void SetSession(IMatchGameSession& session) override { m_session = session; }
    bool CanActivate() override { return true; }
    bool AllowIncomingMode(IMatchGameSessionMode&) override { return true; }
    void OnActivation() override {}
    void OnDeactivation() override {}
    void Update() override {}

protected:
    // SetSession must have run first, since an empty m_session would be dereferenced here.
    IMatchGameSession& Session() const { return *m_session; }

private:
    std::string m_key;
    Maybe<IGridInputCommandTranslator> m_translator;
    Maybe<IMatchGameSession> m_session;
};

}  // namespace match3
