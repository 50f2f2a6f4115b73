#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/assets/asset.h"

namespace engine {

class AssetReader;
class Engine;
class Value;

// A file that a source offers.
struct SourceFile {
    std::string path;  // the path by which the game asks for the file, without extension
    std::string file;  // the path by which the source reads the file, with extension; empty when the source hides the file

    SourceFile(std::string file);
    SourceFile(std::string path, std::string file) : path(std::move(path)), file(std::move(file)) {}
};

// Where the bytes of assets come from: a folder, or a tree merged from content packs.
class IFileSource {
public:
    virtual ~IFileSource() = default;
    // A file's bytes; none when there is no such file. Paths have "/" and never leave the source.
    virtual std::optional<std::string> Read(const std::string& file) const = 0;
    // All files of the source, in a stable order. Of several with one path the later cover the earlier.
    virtual std::vector<SourceFile> List() const = 0;
    // A number that changes whenever the list of files does.
    virtual int Revision() const { return 0; }
};

class FolderSource : public IFileSource {
public:
    explicit FolderSource(std::string folder) : m_folder(std::move(folder)) {}

    std::optional<std::string> Read(const std::string& file) const override;
    std::vector<SourceFile> List() const override;

private:
    std::string m_folder;
};

// Loads assets by their path without extension, each once, as long as somebody holds it. When another file takes the
// place of an asset's, the next load makes it anew. One that is damaged, another kind of thing than is asked for, or a part with which a
// sound whole can't be made, takes no place: what it covers serves on. A record of settings or a template is a JSON file {"Type": …,
// "Data": …}; other kinds are made by the loader of their file's extension.
class Assets {
public:
    // Makes an asset from a file's bytes.
    using Loader = std::function<std::shared_ptr<Asset>(Engine& engine, const std::string& path, std::string bytes)>;
    using TextReader = std::function<void(const std::string& text)>;
    // Whether an asset is one of the kind that is asked for.
    using Fits = bool (*)(const Described& asset);

    Assets(Engine& engine, std::unique_ptr<IFileSource> source);

    // The asset at that path; none when there is no such asset or it is of another type. All that is wrong with one is logged in one
    // message; what could be read of it serves nevertheless. Later sources win.
    template <class T>
    std::shared_ptr<T> Load(std::string_view path) {
        return std::dynamic_pointer_cast<T>(
            LoadAny(path, {}, [](const Described& asset) { return dynamic_cast<const T*>(&asset) != nullptr; }));
    }
    // Loads an asset of any type; with the file's bytes, where another thread has read them already.
    std::shared_ptr<Asset> LoadAny(std::string_view path, std::optional<std::string> bytes = {}, Fits fits = nullptr);
    // Forgets an asset. The next load makes it anew, even when somebody still holds the old one.
    void Forget(std::string_view path);
    // The text of a file as it is, by its path without extension.
    std::optional<std::string> ReadText(std::string_view path) const;
    // Hands the text of a file to `read`. When `read` throws, it gets the text of the file that the first one covers, and so on; an
    // error of the last one is the caller's. False when there is no such file.
    bool ReadText(std::string_view path, const TextReader& read) const;
    // Reads one of the game's own files, whatever a later source has put over it; any thread may call what this answers.
    std::function<std::optional<std::string>()> BuiltInReader(std::string_view path) const;
    // All assets below a folder, by path without extension, in a stable order.
    std::vector<std::string> List(std::string_view folder) const;
    // A number that changes with the files. What has been made of several of them may be out of date then.
    int Revision() const {
        PresentFiles();
        return m_timesListed;
    }
    // The asset at that path, when somebody holds it.
    std::shared_ptr<Asset> HeldAt(const std::string& path) const;
    // The assets of that type that somebody holds at present, in the order of the paths.
    template <class T>
    std::vector<std::shared_ptr<T>> Held() const {
        std::vector<std::shared_ptr<T>> held;
        for (const std::string& path : List("")) {
            if (auto asset = std::dynamic_pointer_cast<T>(HeldAt(path))) held.push_back(std::move(asset));
        }
        return held;
    }

    // Adds a kind of assets by the extension of its files, with its point: ".svg".
    void AddLoader(std::string extension, Loader loader);
    void AddSource(std::unique_ptr<IFileSource> source);

    // Lets go of the assets loaded in this frame that nobody holds. They are kept until here because the parts of a screen are
    // often made of the same ones.
    void EndFrame() { std::exchange(m_loadedOfLate, {}).clear(); }
    // Breaks reference cycles between assets, so that they can be freed.
    void End();

private:
    struct File {
        const IFileSource* source = nullptr;
        std::string path;  // the path under which the source reads it
        std::weak_ptr<Asset> asset;
        bool isBroken = false;         // it can't be loaded, and that has been reported
        std::shared_ptr<File> covers;  // the file that an earlier source has under the same path; it serves when this one is broken
        std::set<std::string> parts;   // paths of the files that went into the asset and that cover others, its own among them
    };

    using Files = std::unordered_map<std::string, File>;  // by path without extension

    // The files as the sources list them at present.
    const std::shared_ptr<Files>& PresentFiles() const;
    void ListFiles() const;
    void ListBuiltInFiles() const;
    static void KeepLoaded(File& first, const File& before);
    // Makes the asset of a file; none for plain data, and for what can't be read.
    std::shared_ptr<Asset> LoadFile(File& file, const std::string& path, std::optional<std::string> bytes);
    std::shared_ptr<Asset> LoadRecord(File& file, const std::string& path, const std::string& text);
    // Fills in members that a pack's record leaves out but that the game's own record has: the pack may have been made before they
    // existed.
    void TakeWhatIsLeftOut(Value& record, const Value& covered, AssetReader& reader) const;
    bool IsReference(const Value& value) const;
    // When an asset can't be made, puts the files that its parts cover back into their place, so that the next try can work.
    void ReplaceParts(File& whole, const std::string& problem);

    Engine& m_engine;
    std::vector<std::shared_ptr<Asset>> m_loadedOfLate;
    std::vector<std::unique_ptr<IFileSource>> m_sources;
    std::unordered_map<std::string, Loader> m_loaders;
    File* m_reading = nullptr;                                           // the record that is read just now
    mutable std::shared_ptr<Files> m_files = std::make_shared<Files>();  // replaced when a source changes
    // the game's own files, by path: those of the first source
    mutable std::unordered_map<std::string, std::string> m_builtInFiles;
    mutable int m_timesListed = 0;
    mutable std::vector<int> m_listedRevisions;                  // the revision of each source when its files were listed
    mutable std::vector<std::vector<SourceFile>> m_listedFiles;  // the files that each source has listed
};

}  // namespace engine
