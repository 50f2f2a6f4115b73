#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/data/reader.h"

namespace engine {

class Engine;
class SceneObject;

// Fills one asset from its file, finds what the data refers to, and gathers every problem of the file.
class AssetReader : public DataReader {
public:
    explicit AssetReader(Engine& engine) : m_engine(engine) {}

    Engine& GetEngine() const { return m_engine; }

    // The object from which paths to objects start; none outside of templates.
    void SetRoot(SceneObject* root) { m_root = root; }
    // How many references to objects have been found so far.
    int FoundObjects() const { return m_foundObjects; }

    // Says what the next problems belong to: "Panel/Title:Label", or the object alone.
    void SetSubject(std::string_view object, std::string_view component = {}) {
        m_subject = object;  // reuses the text's memory, as many thousand subjects come one after the other
        if (!component.empty()) (m_subject += ':') += component;
    }
    void AddProblem(const std::string& problem);
    // Notes what does no harm, but wasn't meant.
    void AddOddity(const std::string& oddity) { m_problems.push_back(AtThisPlace(oddity)); }
    const std::vector<std::string>& Problems() const { return m_problems; }
    // Whether all that this game knows of has been read as it should be. What only another version knows does no harm.
    bool IsWhole() const { return m_isWhole; }

    std::shared_ptr<Described> FindAsset(std::string_view name, bool (*fits)(const Described&)) override;
    Living* FindObject(std::string_view path, bool (*fits)(const Living&)) override;
    void OnProblem(const DataError& error) override;
    void OnUnknownMember(std::string_view name, const std::vector<std::string_view>& known) override;

private:
    std::string AtThisPlace(const std::string& problem) const;

    Engine& m_engine;
    SceneObject* m_root = nullptr;
    int m_foundObjects = 0;
    std::string m_subject;
    std::vector<std::string> m_problems;
    bool m_isWhole = true;
};

}  // namespace engine
