/*
 * Builds a phone around an offscreen, silent engine and connects it to a server object that the
 * test itself owns. A test starts a sign-in, presses a button on the sheet that opens, and runs
 * frames until the task ends. Phone and server share one clock, which the frame loop advances.
 * Restarting replaces only the phone; folder, server, clock and log live on, so records written in
 * one run are there for the next.
 */
#pragma once

#include <gmock/gmock.h>

#include "engine/app/engine.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "engine/ui/button.h"
#include "fake_clock.h"
#include "kit/foundation/files/encrypted_file_system.h"
#include "kit/foundation/records/data_store_manager.h"
#include "kit/framework/time/time_provider.h"
#include "log_lines.h"
#include "services/backend/transport/http_request_provider.h"
#include "services/promo_play/sign_in/zendry_authenticator.h"
#include "stand_ins/device/stand_in_browser.h"
#include "stand_ins/server/doors/direct_door.h"
#include "stand_ins/server/server.h"
#include "temp_folder.h"

// A phone with the partner's sign-in and nothing else of the game, and the stand-in server.
class PartnerTest : public testing::Test, public framework::ITimeProvider {
protected:
    // Records all requests.
    struct Requests : backend::EngineHttpRequestProvider {
        using EngineHttpRequestProvider::EngineHttpRequestProvider;

        engine::Task<backend::HttpResponse> SendRequest(backend::HttpRequest request) override {
            // Recorded before the refusal, so `sent` also holds requests that never left.
            sent.push_back(request);
            if (isRefusing) throw engine::Error("The request's URL is no web address");
            return EngineHttpRequestProvider::SendRequest(std::move(request));
        }

        std::vector<backend::HttpRequest> sent;
        bool isRefusing = false;  // makes every request fail before it is sent
    };

    // The order of the members matters: later ones are built from earlier ones and are destroyed
    // before them. `files` lies in the test's folder, which outlives the phone.
    struct Phone {
        Phone(PartnerTest& test, std::string launchLink)
            : test(test),
              engine({.launchLink = launchLink,
                      .dataFolder = test.folder.Path(),
                      .isOffscreen = true,
                      .isSilent = true,
                      .width = 54,
                      .height = 96,
                      .clock = &test.clock}) {
            browser.UseNetwork(network);
        }

        PartnerTest& test;
        engine::Engine engine;
        stand_ins::DirectDoor network{test.server, test.clock};
        stand_ins::TestSheets sheets{engine};
        stand_ins::StandInBrowser browser{sheets, engine.GetInput()};
        stand_ins::StandInFacebook facebook{sheets, browser};
        Requests requests{network, test.clock};

        foundation::UnencryptedFileSystem files{test.folder.Path()};
        foundation::EncryptedFileSystem encryptedFiles{files, "a pass phrase", test.clock};
        foundation::DataStoreManager records{files, encryptedFiles};
        promo_play::ZendryTokenManager tokens{records};
        promo_play::ZendryAuthenticationCacheManager cache{records};

        const std::shared_ptr<const foundation::BuildData> build = foundation::Build::Data(engine.GetAssets());
        promo_play::ZendrySignInContext context{
            engine.GetAssets().Load<promo_play::ZendrySettings>(promo_play::ZendrySettings::k_settingsFilePath)->Configuration(*build),
            *build,
            requests,
            tokens,
            cache,
            test.clock,
            engine.GetInput(),
            browser,
            browser,
            facebook};
        promo_play::ZendryAuthenticator authenticator{context, true};
    };

    PartnerTest() { Restart(); }

    // Lets a test pass itself as the time provider to a service, on the same clock as the phone.
    engine::DateTime UtcNow() const override { return clock.now; }

    // References into the old phone dangle afterwards, and handlers added to its authenticator are
    // gone, so both must be set up again.
    void Restart(std::string launchLink = {}) {
        phone.reset();
        phone.emplace(*this, std::move(launchLink));
    }

    // Runs long frames until the condition holds, so that waits and time-outs pass quickly.
    bool RunUntil(const std::function<bool()>& condition) {
        // At most 1000 frames of 0.25 seconds, so 250 seconds of game time. The condition is
        // checked before each frame and once more at the end, so it must bear repeated calls.
        for (int frame = 0; frame < 1000 && !condition(); ++frame) {
            clock.Advance(engine::TimeSpan::Seconds(0.25));
            phone->engine.RunFrame(0.25f);
        }
        return condition();
    }

    template <class T>
    T Await(engine::Task<T> task) {
        RunUntil([&] { return task.IsCompleted(); });
        return task.Result();
    }

    void WaitForSheet() {
        ASSERT_TRUE(RunUntil([&] { return phone->sheets.IsShowing(); }));
    }

    // Presses the button whose object bears this name. Without one the sheet stays open, and the
    // second wait fails once its frames run out.
    void Choose(std::string_view outcome) {
        WaitForSheet();
        for (engine::Button* button : phone->engine.GetStage().FindAll<engine::Button>()) {
            if (button->Object().Name() == outcome) button->Clicked().Raise();
        }
        ASSERT_TRUE(RunUntil([&] { return !phone->sheets.IsShowing(); })) << "There is no " << outcome;
    }

    // Fits only a sign-in that shows a sheet; one that ends without asking must be awaited
    // directly.
    bool SignIn(std::string_view outcome = "Anna") {
        const auto signIn = phone->authenticator.Authenticate();
        Choose(outcome);
        return Await(signIn);
    }

    // From now on the server answers every call to `path` with this status and body.
    void Answer(std::string path, int status, std::string body = " ") {
        // Clears the faults of other paths too, so only the latest answer is in force.
        server.ClearFaults();
        server.AddFault({.path = std::move(path), .times = -1, .status = status, .body = std::move(body)});
    }

    LogLines log;
    FakeClock clock;
    const TempFolder folder, serverFolder;
    stand_ins::Server server{{serverFolder.Path(), stand_ins::ContentFiles::ProjectFolder(), 1}, clock};
    // Declared last and so destroyed first, while the server, clock and folder it refers to still
    // exist.
    std::optional<Phone> phone;
};
