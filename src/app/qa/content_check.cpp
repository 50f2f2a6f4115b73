/*
 * Runs the data files through the same readers and models that the game uses and turns what goes
 * wrong into lines of text. Each public check makes one list of problems and hands it down by
 * reference; nested calls of Within put the place before each line and turn exceptions into lines,
 * so one bad file or entry doesn't stop the others. Settings that come with the app and those that
 * are offered remotely share the reading of models and the check of what is sold. Names of screens
 * and event kinds are looked up as plain text in the joined sources of the program.
 */
#include "app/qa/content_check.h"

#include "app/bootstrap/remote_settings_data_models.h"
#include "engine/assets/assets.h"
#include "engine/assets/check.h"
#include "engine/base/enum_names.h"
#include "engine/draw/pictures/pixels.h"
#include "game/tutorial/courses/ftue_course_info.h"
#include "kit/foundation/build/build_data.h"
#include "kit/foundation/json.h"
#include "match3/core/levels/level_check.h"
#include "match3/core/levels/level_file.h"
#include "match3/core/levels/match_content.h"
#include "rules/experiments/experiment.h"
#include "rules/inventory/play_on_settings.h"
#include "rules/shop/sales_settings_model.h"
#include "rules/shop/shop_settings_model.h"
#include "services/adverts/ad_placement.h"

namespace qa {

namespace {

using engine::Value;
using Problems = std::vector<std::string>;

// Whatever the check throws is a problem of that place, too.
template <class Check>
void Within(const std::string& place, Problems& problems, Check&& check) {
    // Only lines added from here on get this place, so the check may append to the list but must
    // not remove from it. Nested calls build the path from the inside out: "Priority: ..." becomes
    // "payload: Priority: ..." and then "settings/a.json: payload: Priority: ...". Lines added
    // before an exception are kept and get the place as well.
    const std::size_t before = problems.size();
    try {
        check();
    } catch (const std::exception& error) {
        problems.emplace_back(error.what());
    }
    for (std::size_t i = before; i < problems.size(); ++i) problems[i] = place + ": " + problems[i];
}

// A missing file is parsed as empty text, so it is up to the parser what comes of it.
Value ReadFile(const engine::IFileSource& files, const std::string& path) { return engine::ParseJson(files.Read(path).value_or("")); }

// The files are joined without anything between them, as the result is only searched for short
// pieces of text.
std::string ReadAll(const engine::IFileSource& files) {
    std::string all;
    for (const engine::SourceFile& file : files.List()) all += files.Read(file.file).value_or("");
    return all;
}

template <class T>
T ReadStrictly(const Value& json) {
    // An unknown member is an error here, so that a misspelt name is reported instead of being
    // passed over.
    return foundation::Json::Deserialize<T>(json, {.failOnUnknownMembers = true});
}

std::shared_ptr<settings::GameSettingsDataModel> ReadModel(const settings::DataModelClass& modelClass, const Value& json) {
    auto model = modelClass.create();
    // Starts from the model's own way of reading and adds only the strictness, so that whatever
    // else the model asks for still holds. Members that the JSON doesn't mention keep what
    // create() gave them.
    auto how = model->GetSerializationSettings();
    how.failOnUnknownMembers = true;
    foundation::Json::Populate(json, *model, how);
    return model;
}

void CheckItem(const shop::ShopItem& item, const Value& prices, Problems& problems) {
    using enum foundation::StoreVendor;
    Within(item.packID, problems, [&] {
        // The product's name depends on the vendor, so each vendor needs a price of its own, and
        // one item can give up to four lines.
        for (const auto vendor : {Apple, GooglePlay, Amazon, BrowserZENDRY}) {
            if (!prices.Find(item.ProductID(vendor)))
                problems.push_back("the store has no price for \"" + item.ProductID(vendor) + "\", its product at " +
                                   engine::EnumName(vendor));
        }
        // The result is dropped; the call is made for the exception it may throw, which Within
        // then reports under the item's packID.
        for (const shop::ShopItemPayout& payout : item.payouts) payout.ToItemBase();
    });
}

// The type of the model decides what is looked at. A model that is none of these three sells
// nothing as far as this check goes and adds no lines.
void CheckWhatIsSold(const settings::GameSettingsDataModel& model, const Value& prices, Problems& problems) {
    if (const auto* shop = dynamic_cast<const shop::ShopSettingsModel*>(&model)) {
        for (const shop::ShopItemPtr& item : shop->GetAllShopItems()) CheckItem(*item, prices, problems);
    }
    if (const auto* sales = dynamic_cast<const shop::SalesSettingsModel*>(&model)) {
        for (const shop::SaleBundle* bundle : sales->GetAllSaleBundles()) CheckItem(*bundle, prices, problems);
    }
    if (const auto* adverts = dynamic_cast<const adverts::AdServiceSettingsDataModel*>(&model)) {
        using enum foundation::StoreVendor;
        for (const auto& [id, placement] : adverts->data.placements) {
            for (const auto vendor : {Apple, GooglePlay, Amazon}) {
                if (adverts::TypedAdPlacement::For(placement, vendor).adId.empty())
                    problems.push_back("the advert \"" + id + "\" has no id at " + engine::EnumName(vendor));
            }
        }
    }
}

// Returns a copy, because the catalogue it is found in ends with this function. Without "prices"
// the result is an empty object, so that every product asked for is reported as having no price.
Value PricesIn(const engine::IFileSource& offered) {
    const Value catalogue = ReadFile(offered, "store/catalogue.json");
    const Value* prices = catalogue.Find("prices");
    return prices ? *prices : Value(Value::Object());
}

// Calls visit(name, value) for each member, however deep.
template <class Visit>
void ForEachMember(const Value& value, const Visit& visit) {
    if (value.IsArray()) {
        for (const Value& item : value.AsArray()) ForEachMember(item, visit);
    }
    if (!value.IsObject()) return;
    for (const auto& [name, member] : value.AsObject()) {
        visit(name, member);
        ForEachMember(member, visit);
    }
}

// An event's parts, pictures and texts name each other by their "rel"; a name that nobody has leaves an empty place.
void CheckNames(const Value& event, std::set<std::string> known, Problems& problems) {
    constexpr std::string_view k_ending = "Rel";
    const auto asks = [&](const std::string& name) { return name.ends_with(k_ending) || name.ends_with("-rel"); };
    // All names are gathered before any is looked up, because a part may name one that comes later
    // in the event. The set is taken by value, so it can grow here without changing the caller's.
    ForEachMember(event, [&](const std::string& name, const Value& value) {
        if (name == "rel" && value.IsText()) known.insert(value.AsText());
        // A member "iconRel" makes "icon" a known name: seven letters less the three of the
        // ending. A member that ends with "-rel" is looked up below but makes no name known.
        if (name.ends_with(k_ending)) known.insert(name.substr(0, name.size() - k_ending.size()));  // stands for what that one names
    });
    ForEachMember(event, [&](const std::string& name, const Value& value) {
        if (asks(name) && value.IsText() && !value.AsText().empty() && !known.contains(value.AsText()))
            problems.push_back(name + ": nothing is called \"" + value.AsText() + "\", no part, picture or text");
    });
}

void CheckPicture(const engine::IFileSource& offered, const std::string& path, Problems& problems) {
    constexpr int k_largestSide = 2048;  // a phone's whole screen
    const std::optional<std::string> bytes = offered.Read(path);
    if (!bytes) return problems.push_back("the file is missing");
    // The reader is given the limit, so a picture that is too large gets the same line as a file
    // that is no picture.
    const auto picture = engine::ReadPicture(*bytes, k_largestSide);
    if (!picture) problems.push_back("this is no PNG or JPEG picture of at most 2048 pixels each way");
}

void CheckEvent(const engine::IFileSource& offered, const std::string& name, const std::string& program, Problems& problems) {
    const std::string folder = "events/" + name + "/";
    const Value event = ReadFile(offered, folder + "event.json");
    // Throws if the member is missing. Outside a Within of its own, that ends the check of this
    // event, and the caller reports it under the file. The reference it returns points into the
    // object it was given, so that object must stay alive.
    const auto required = [&](const Value& object, const char* member) -> const Value& {
        const Value* found = object.Find(member);
        if (!found) throw engine::DataError(member, "this is missing");
        return *found;
    };
    const std::string& kind = required(event, "kind").AsText();
    // The quotes belong to what is searched for, so the kind must stand in the sources as a whole
    // string: "race" isn't found in "racetrack".
    if (program.find('"' + kind + '"') == std::string::npos) problems.push_back("kind: the game knows no events of the kind " + kind);
    for (const char* member : {"first-day", "days", "every-days"}) {
        // Each member has its own Within, so one that is missing doesn't hide the others or end
        // the check of the event. If the whole calendar is missing, that gives three lines.
        Within("calendar", problems, [&] { required(required(event, "calendar"), member).AsNumber(); });
    }

    std::set<std::string> known;
    if (const Value* assets = event.Find("assets")) {
        for (const auto& [rel, path] : assets->AsObject()) {
            known.insert(rel);
            const std::string file = folder + path.AsText();
            // A path is a folder if its last part has no dot. In "events/v1.2/art" the last dot is
            // at 9 and the last slash at 11, so it is one; "events/v1/art.png" isn't. A path with
            // no dot at all needs the second test, because npos is larger than any position.
            // Folders aren't opened as pictures, but their names are known all the same.
            const bool isFolder = file.rfind('.') < file.rfind('/') || file.rfind('.') == std::string::npos;
            if (!isFolder) Within(path.AsText(), problems, [&] { CheckPicture(offered, file, problems); });
        }
    }
    if (const Value* texts = event.Find("locale-text")) {
        for (const auto& [rel, text] : texts->AsObject()) known.insert(rel);
    }
    const Value texts = ReadFile(offered, "texts/mtf_en.json");
    for (const auto& [key, text] : texts.AsObject()) {
        // For the event "race" the key "race.title" makes "title" known: four letters and the dot
        // are cut off. The dot in the comparison keeps out the texts of an event called "race2".
        if (key.starts_with(name + ".")) known.insert(key.substr(name.size() + 1));
    }
    CheckNames(event, std::move(known), problems);
}

// A remote setting counts only where its type is known and its priority is above that of the built-in one.
void CheckRemoteSetting(const Value& setting, const Value& prices, Problems& problems) {
    const Value *type = setting.Find("type"), *payload = setting.Find("payload");
    if (!type || !payload) return problems.push_back("\"type\" or \"payload\" is missing");
    for (const settings::DataModelClass& modelClass : bootstrap::RemoteSettingsDataModels::DataModels()) {
        // The type in the file is compared with what a fresh model says of itself, so a model is
        // made for each class until one matches. The first match ends the function; the line after
        // the loop is reached only if there is none.
        if (modelClass.create()->GetTargetTypeAndVersion() != type->AsText()) continue;
        return Within("payload", problems, [&] {
            const auto model = ReadModel(modelClass, *payload);
            if (model->Priority <= 0) problems.push_back("Priority: only one above 0 changes anything");
            CheckWhatIsSold(*model, prices, problems);
            // Comes last, so that if it throws, the lines about priority and sales are already in
            // the list.
            model->OnPostDeserialisation();
        });
    }
    problems.push_back("type: there are no settings called " + type->AsText() + "; all are in Settings/GameSettings.json");
}

}  // namespace

Problems CheckLevels(engine::Assets& assets) {
    Problems problems;
    // Must exist before the content is loaded, since what is logged during loading is taken over
    // as the first problems, without the path of a level.
    engine::LoggedProblems logged;
    const match3::MatchContent content(assets);
    problems = std::move(logged.lines);
    for (const std::string& path : assets.List("DATA/MATCH/LEVELS")) {
        Within(path, problems, [&] {
            // Starts afresh for each level, so that lines logged for an earlier one, or while the
            // content was loaded, aren't reported under this path.
            logged.lines.clear();
            const Problems found = match3::FindProblems(content, match3::ReadLevel(*assets.ReadText(path)));
            problems.insert(problems.end(), found.begin(), found.end());
            problems.insert(problems.end(), logged.lines.begin(), logged.lines.end());
        });
    }
    return problems;
}

Problems CheckSettings(engine::Assets& assets, const engine::IFileSource& offered) {
    constexpr const char* k_path = "Settings/GameSettings";
    Problems problems;
    Within(k_path, problems, [&] {
        const Value file = engine::ParseJson(assets.ReadText(k_path).value_or(""));
        const Value* models = file.Find("DataModels");
        // Without this member there is nothing to go through, so the exception ends the whole
        // step, but PlayOn below is still checked.
        if (!models) throw engine::DataError("DataModels", "this is missing");
        const Value prices = PricesIn(offered);
        std::set<std::string_view> names;
        for (const settings::DataModelClass& modelClass : bootstrap::RemoteSettingsDataModels::DataModels()) {
            names.insert(modelClass.name);
            // Settings that are missing or can't be read end only the check of their own class.
            Within(std::string(modelClass.name), problems, [&] {
                const Value* json = models->Find(modelClass.name);
                if (!json) throw engine::DataError("these settings are missing");
                const auto model = ReadModel(modelClass, *json);
                if (!model->IsValid()) problems.push_back("TypeAndVersion is another, or there is no Priority");
                CheckWhatIsSold(*model, prices, problems);
                model->OnPostDeserialisation();
            });
        }
        // The other direction: the loop above finds classes without settings, this one finds
        // settings without a class.
        for (const auto& [name, json] : models->AsObject()) {
            if (!names.contains(name)) problems.push_back(name + ": nobody reads these settings");
        }
    });
    constexpr const char* k_playOn = "Settings/PlayOn";
    Within(k_playOn, problems, [&] {
        const auto playOn = assets.Load<inventory::PlayOnServiceSettingsSO>(k_playOn);
        if (!playOn) throw engine::Error("these settings are missing");
        // Each item is wrapped in a bundle so that CheckItem can treat it like anything from the
        // shop. The bundle and the prices are temporaries, which live until the call returns.
        for (const inventory::PlayOnItem& item : playOn->PlayOnItems)
            CheckItem(inventory::PlayOnBundle(item.PlayOnBundle), PricesIn(offered), problems);
    });
    return problems;
}

Problems CheckExperiments(engine::Assets& assets) {
    constexpr const char* k_path = "DATA/Experiments";
    Problems problems;
    Within(k_path, problems, [&] {
        const Value file = engine::ParseJson(assets.ReadText(k_path).value_or(""));
        for (std::size_t i = 0; i < file.AsArray().size(); ++i) {
            // The experiment that is read is dropped; only the exception matters. The index tells
            // which one failed, as in "DATA/Experiments: [2]: ...", and the rest are still read.
            Within(fmt::format("[{}]", i), problems, [&] { ReadStrictly<experiments::Experiment>(file.AsArray()[i]); });
        }
    });
    return problems;
}

Problems CheckTutorial(engine::Assets& assets, const engine::IFileSource& program) {
    Problems problems;
    const std::string sources = ReadAll(program);
    for (const std::string& path : assets.List("FTUE/COURSES")) {
        const bool isBlock = path.find("/BlockInfo") != std::string::npos, isCourse = path.find("/CourseInfo") != std::string::npos;
        if (!isBlock && !isCourse) continue;
        Within(path, problems, [&] {
            const Value file = engine::ParseJson(assets.ReadText(path).value_or(""));
            if (isBlock) ReadStrictly<tutorial::FTUEFullBlockInfo>(file);
            if (isCourse) ReadStrictly<tutorial::FTUECourseInfo>(file);
            ForEachMember(file, [&](const std::string& name, const Value& value) {
                if (name != "StateName" || value.AsText().starts_with('?')) return;  // which is a pattern
                // The space after the name keeps "Menu" from being found in "class MenuItem". The
                // name must therefore be followed by a space in the sources, as in "class Menu :"
                // or "class Menu {".
                if (sources.find("class " + value.AsText() + " ") == std::string::npos)
                    problems.push_back("StateName: there is no screen " + value.AsText());
            });
        });
    }
    return problems;
}

Problems CheckOffered(const engine::IFileSource& offered, const engine::IFileSource& program) {
    Problems problems;
    const std::string sources = ReadAll(program);
    for (const engine::SourceFile& file : offered.List()) {
        const std::filesystem::path path(file.file);
        Within(file.file, problems, [&] {
            if (file.file.starts_with("settings/")) CheckRemoteSetting(ReadFile(offered, file.file), PricesIn(offered), problems);
            // The event's name is that of the folder the file is in: "events/race/event.json"
            // gives "race", from which CheckEvent builds the path "events/race/" again.
            if (path.filename() == "event.json") CheckEvent(offered, path.parent_path().filename(), sources, problems);
        });
    }
    return problems;
}

}  // namespace qa
