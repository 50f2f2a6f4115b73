#include "engine/assets/assets.h"

#include <filesystem>

#include "engine/assets/asset_reader.h"
#include "engine/base/log.h"
#include "engine/base/undo.h"
#include "engine/data/members.h"
#include "engine/data/type_registry.h"
#include "engine/platform/files.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"

namespace engine {

namespace fs = std::filesystem;

// Whether a template may take the place of another one. Code looks for components at a template's root, so the newcomer may lack
// some of the root's components, but not all.
static bool CanStandFor(const Asset& covered, const Asset& asset) {
    const auto rootOf = [](const Asset& any) {
        const auto* const original = dynamic_cast<const Template*>(&any);
        return original ? original->Original() : nullptr;
    };
    const SceneObject *const before = rootOf(covered), *const instead = rootOf(asset);
    if (!before || !instead || before->Components().empty()) return true;
    return std::ranges::any_of(instead->Components(), [&](const auto& component) {
        const Component& present = *component;
        return std::ranges::any_of(before->Components(), [&](const auto& each) { return typeid(*each.get()) == typeid(present); });
    });
}

// Reports components at a template's root that have no data at all where those of the covered template name assets. The template
// may set other members than the covered one, but such a component can't work without any.
template <class IsReference>
static void CheckComponents(const Value& file, const Value& covered, AssetReader& reader, IsReference isReference) {
    const auto componentsOf = [](const Value& from) {
        const Value* const data = from.Find("Data");
        const Value* const components = data ? data->Find("Components") : nullptr;
        return components && components->IsArray() ? components->AsArray() : Value::Array();
    };
    const Value::Array before = componentsOf(covered);
    for (const Value& component : componentsOf(file)) {
        const Value* const type = component.Find("Type");
        const auto lacksIts = [&](const Value& other) {
            return type && other.Find("Type") && *other.Find("Type") == *type && other.Find("Data") && isReference(*other.Find("Data"));
        };
        if (!component.Find("Data") && std::ranges::any_of(before, lacksIts)) reader.AddProblem(WriteJson(*type) + " has no \"Data\"");
    }
}

void Asset::Read(const Value& data, AssetReader& reader) { ReadMembers(*this, data, reader); }

static std::string WithoutExtension(const std::string& file) {
    const std::size_t point = file.rfind('.'), name = file.rfind('/') + 1;
    return point == file.npos || point <= name ? file : file.substr(0, point);
}

SourceFile::SourceFile(std::string fileWithExtension) : path(WithoutExtension(fileWithExtension)), file(std::move(fileWithExtension)) {}

std::optional<std::string> FolderSource::Read(const std::string& file) const {
    const fs::path inside = fs::path(file).lexically_normal();
    if (inside.is_absolute() || inside.empty() || *inside.begin() == "..") return std::nullopt;
    return ReadFile((fs::path(m_folder) / inside).native());
}

static void AddFilesBelow(const std::string& root, const std::string& folder, std::vector<SourceFile>& files) {
    const FolderListing listing(root + "/" + folder);
    for (const std::string& name : listing.files) files.emplace_back(folder + name);
    for (const std::string& name : listing.folders) AddFilesBelow(root, folder + name + "/", files);
}

std::vector<SourceFile> FolderSource::List() const {
    std::vector<SourceFile> files;
    AddFilesBelow(m_folder, "", files);
    std::sort(files.begin(), files.end(), [](const SourceFile& a, const SourceFile& b) { return a.file < b.file; });
    return files;
}

Assets::Assets(Engine& engine, std::unique_ptr<IFileSource> source) : m_engine(engine) { AddSource(std::move(source)); }

void Assets::AddLoader(std::string extension, Loader loader) { m_loaders[std::move(extension)] = std::move(loader); }

void Assets::AddSource(std::unique_ptr<IFileSource> source) { m_sources.push_back(std::move(source)); }

const std::shared_ptr<Assets::Files>& Assets::PresentFiles() const {
    const bool isPresent = std::equal(m_sources.begin(), m_sources.end(), m_listedRevisions.begin(), m_listedRevisions.end(),
                                      [](const auto& source, int revision) { return source->Revision() == revision; });
    if (!isPresent) ListFiles();
    return m_files;
}

void Assets::ListFiles() const {
    const auto before = std::exchange(m_files, std::make_shared<Files>());
    Files& files = *m_files;
    ++m_timesListed;
    files.reserve(before->size());
    m_listedFiles.resize(m_sources.size());
    const std::vector<int> listedRevisions = std::exchange(m_listedRevisions, {});
    for (const auto& source : m_sources) {
        const std::size_t place = m_listedRevisions.size();
        m_listedRevisions.push_back(source->Revision());
        const bool isListed = place < listedRevisions.size() && listedRevisions[place] == m_listedRevisions.back();
        if (!isListed) m_listedFiles[place] = source->List();  // walking through folders takes time
        if (!isListed && source == m_sources.front()) ListBuiltInFiles();
        for (const SourceFile& listed : m_listedFiles[place]) {
            if (listed.file.empty()) {
                files.erase(listed.path);
                continue;
            }
            File& known = files[listed.path];
            known = {
                .source = source.get(), .path = listed.file, .covers = known.source ? std::make_shared<File>(std::move(known)) : nullptr};
        }
    }
    for (auto& [path, file] : files) {
        const auto earlier = before->find(path);
        if (earlier != before->end()) KeepLoaded(file, earlier->second);
    }
}

void Assets::ListBuiltInFiles() const {
    m_builtInFiles.clear();
    for (const SourceFile& listed : m_listedFiles.front()) {
        const auto [builtIn, isNew] = m_builtInFiles.try_emplace(listed.path, listed.file);
        if (!isNew) WriteLog(LogLevel::Error, "Two assets have one name: " + builtIn->second + " and " + listed.file);
    }
}

// Takes loaded assets over into a new list of files. Those that were broken are tried again: the files that they need may have come
// by now.
void Assets::KeepLoaded(File& first, const File& before) {
    for (File* file = &first; file; file = file->covers.get()) {
        for (const File* earlier = &before; earlier; earlier = earlier->covers.get()) {
            if (earlier->source != file->source || earlier->path != file->path) continue;
            file->asset = earlier->asset;
            file->parts = earlier->parts;
        }
    }
}

void Assets::Forget(std::string_view path) {
    const auto found = PresentFiles()->find(std::string(path));
    if (found == m_files->end()) return;
    for (File* file = &found->second; file; file = file->covers.get()) file->asset.reset();
}

void Assets::End() {
    for (auto& [path, first] : *m_files) {
        for (File* file = &first; file; file = file->covers.get()) {
            if (const auto asset = file->asset.lock()) asset->Release();
        }
    }
}

std::optional<std::string> Assets::ReadText(std::string_view path) const {
    const auto found = PresentFiles()->find(std::string(path));
    return found == m_files->end() ? std::nullopt : found->second.source->Read(found->second.path);
}

bool Assets::ReadText(std::string_view path, const TextReader& read) const {
    const std::shared_ptr<Files> files = PresentFiles();
    const auto found = files->find(std::string(path));
    if (found == files->end()) return false;
    const File* file = &found->second;
    const auto readFile = [&] {
        const auto text = file->source->Read(file->path);
        if (!text || (text->empty() && file->covers)) throw Error("the file can't be read");
        read(*text);
    };
    for (; file->covers; file = file->covers.get()) {
        if (Guarded(file->path, readFile)) return true;
    }
    try {
        readFile();
        return true;
    } catch (const SyntaxError& error) {
        throw SyntaxError(file->path, error.what());
    } catch (const DataError& error) {
        throw DataError(file->path, error.what());
    }
}

std::function<std::optional<std::string>()> Assets::BuiltInReader(std::string_view path) const {
    PresentFiles();
    const auto found = m_builtInFiles.find(std::string(path));
    if (found == m_builtInFiles.end()) return [] { return std::nullopt; };
    return [source = m_sources.front().get(), file = found->second] { return source->Read(file); };
}

std::vector<std::string> Assets::List(std::string_view folder) const {
    std::vector<std::string> paths;
    for (const auto& [path, file] : *PresentFiles()) {
        if (folder.empty() || (path.starts_with(folder) && path[folder.size()] == '/')) paths.push_back(path);
    }
    std::sort(paths.begin(), paths.end());
    return paths;
}

std::shared_ptr<Asset> Assets::LoadAny(std::string_view path, std::optional<std::string> bytes, Fits fits) {
    const std::shared_ptr<Files> files = PresentFiles();  // holds the list while the asset loads, as loading may change it
    const auto found = files->find(std::string(path));
    if (found == files->end()) return nullptr;
    std::shared_ptr<Asset> unfitting;
    File* misfit = nullptr;
    for (File* file = &found->second; file; file = file->covers.get()) {
        std::shared_ptr<Asset> asset = LoadFile(*file, found->first, std::exchange(bytes, std::nullopt));
        if (asset && (!fits || fits(*asset))) {
            if (misfit && !std::exchange(misfit->isBroken, true))
                WriteLog(LogLevel::Error, misfit->path + " is another kind of thing than " + file->path + ", which it covers");
            if (m_reading) m_reading->parts.insert(file->parts.begin(), file->parts.end());
            return asset;
        }
        if (asset && !unfitting) {
            unfitting = std::move(asset);
            misfit = file;
        }
    }
    return unfitting;
}

std::shared_ptr<Asset> Assets::LoadFile(File& file, const std::string& path, std::optional<std::string> bytes) {
    if (auto asset = file.asset.lock()) return asset;
    if (file.isBroken) return nullptr;

    const std::string extension = fs::path(file.path).extension();
    const auto loader = m_loaders.find(extension);
    if (loader == m_loaders.end() && extension != ".json") return nullptr;
    std::shared_ptr<Asset> asset;
    const bool isLoaded = Guarded(file.path, [&] {
        if (!bytes) bytes = file.source->Read(file.path);
        if (!bytes) throw Error("the file can't be read");
        if (loader == m_loaders.end()) {
            asset = LoadRecord(file, path, *bytes);
        } else if ((asset = loader->second(m_engine, path, std::move(*bytes)))) {
            asset->m_path = path;
            asset->m_name = fs::path(path).filename();
            asset->OnLoaded();
        }
    });
    file.isBroken = !isLoaded;
    file.asset = asset;
    m_loadedOfLate.push_back(asset);
    return asset;
}

std::shared_ptr<Asset> Assets::HeldAt(const std::string& path) const {
    const auto found = PresentFiles()->find(path);
    for (const File* file = found == m_files->end() ? nullptr : &found->second; file; file = file->covers.get()) {
        if (auto asset = file->asset.lock()) return asset;
    }
    return nullptr;
}

// Whether the value names an asset, contains one that does, or is a list with items.
bool Assets::IsReference(const Value& value) const {
    if (value.IsText()) return m_files->contains(value.AsText());
    if (value.IsArray()) return !value.AsArray().empty();
    return value.IsObject() && std::ranges::any_of(value.AsObject(), [this](const auto& member) { return IsReference(member.value); });
}

void Assets::TakeWhatIsLeftOut(Value& record, const Value& covered, AssetReader& reader) const {
    const Value *const type = record.Find("Type"), *const coveredType = covered.Find("Type");
    if (!record.IsObject() || !covered.IsObject() || (type && coveredType && *type != *coveredType)) return;
    for (const Value::Member& member : covered.AsObject()) {
        const DataReader::Place place(reader, member.name);
        const auto stated = std::ranges::find(record.AsObject(), member.name, &Value::Member::name);
        if (stated != record.AsObject().end() && !stated->value.IsNull()) {
            TakeWhatIsLeftOut(stated->value, member.value, reader);
        } else if (IsReference(member.value)) {
            record.Set(member.name, member.value);
            reader.AddOddity("left out, so that of the game's own file counts");
        }
    }
}

std::shared_ptr<Asset> Assets::LoadRecord(File& file, const std::string& path, const std::string& text) {
    Value value = ParseJson(text);
    const Value* type = value.Find("Type");
    if (!type) return nullptr;  // plain data, not an asset
    std::shared_ptr<Asset> asset = TypeRegistry::Create<Asset>(type->AsText());
    asset->m_path = path;
    asset->m_name = fs::path(path).filename();
    file.asset = asset;  // is set before the data is read, as the asset may refer to itself by way of others

    file.parts.clear();
    if (file.covers) file.parts.insert(path);
    AssetReader reader(m_engine);
    {
        const Undo restore([this, outer = std::exchange(m_reading, &file)] { m_reading = outer; });
        const File* own = file.covers.get();
        while (own && own->covers) own = own->covers.get();
        if (own && own->path.ends_with(".json")) {
            Guarded(own->path, [&] {
                const Value ownFile = ParseJson(own->source->Read(own->path).value_or("null"));
                if (!dynamic_cast<const Template*>(asset.get())) return TakeWhatIsLeftOut(value, ownFile, reader);
                CheckComponents(value, ownFile, reader, [this](const Value& data) { return IsReference(data); });
            });
        }
        const Value* data = value.Find("Data");
        asset->Read(data ? *data : Value(Value::Object()), reader);
    }
    if (file.covers) {
        const std::shared_ptr<Asset> covered = LoadFile(*file.covers, path, std::nullopt);
        if (covered && !CanStandFor(*covered, *asset)) reader.AddProblem("its root has nothing of the one that it covers");
    }
    if (!reader.IsWhole() && !file.covers && !file.parts.empty()) {
        ReplaceParts(file, reader.Problems().front());
        return LoadRecord(file, path, text);
    }
    if (!reader.Problems().empty()) {
        std::string problems;
        for (const std::string& problem : reader.Problems()) problems += "\n    " + problem;
        if (file.covers && !reader.IsWhole()) throw Error(problems);
        WriteLog(LogLevel::Error, file.path + ":" + problems);
    }
    asset->OnLoaded();
    return asset;
}

void Assets::ReplaceParts(File& whole, const std::string& problem) {
    const std::set<std::string> misfits = std::exchange(whole.parts, {});
    for (auto& [path, first] : *m_files) {
        for (File* file = &first; file; file = file->covers.get()) {
            const auto isMisfit = [&](const std::string& part) { return misfits.contains(part); };
            if (std::ranges::none_of(file->parts, isMisfit)) continue;
            file->asset.reset();
            if (!file->covers || !misfits.contains(path) || std::exchange(file->isBroken, true)) continue;
            WriteLog(LogLevel::Error, file->path + " doesn't fit into " + whole.path + ": " + problem);
        }
    }
}

}  // namespace engine
