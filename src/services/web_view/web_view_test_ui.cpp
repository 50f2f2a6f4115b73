/*
 * Drives a WebViewUI from a debug page with two text fields. A load makes the view, the loaded
 * event shows it, and the page's messages appear in the same field whose text SendData passes to
 * the page. The listeners are added in OnStarted, and closing the page destroys the view, so the
 * next load makes a new one.
 */
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/data/value.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text_field.h"
#include "kit/debug/debug_menu_page.h"
#include "kit/debug/menu_note.h"
#include "services/web_view/web_view_ui.h"

namespace web_view {

namespace {

// Lets testers open a page and exchange messages with it.
class WebViewTestUI : public debug::DebugMenuPage {
public:
    void OnPageClosed() override { m_webViewUI->DestroyWebView(); }

    void Describe(engine::Fields& f) override {
        DebugMenuPage::Describe(f);
        f("UrlText", m_urlText)("WebViewData", m_webViewData)("WebViewUI", m_webViewUI);
        f("OpenUrl", &WebViewTestUI::OpenUrl)("OpenLocalFile", &WebViewTestUI::OpenLocalFile)("SendData", &WebViewTestUI::SendData);
    }

protected:
    void OnStarted() override {
        DebugMenuPage::OnStarted();
        m_webViewUI->onLoaded.Add(this, &WebViewTestUI::OnLoaded);
        m_webViewUI->onData.Add(this, &WebViewTestUI::OnData);
        // Errors appear in the data field as well, through the same handler.
        m_webViewUI->onError.Add(this, &WebViewTestUI::OnData);
    }

private:
    void OpenUrl() {
        if (m_urlText->Text().empty()) return debug::MenuNote::Show(Object().GetStage(), "Write an address first.");
        m_webViewUI->LoadURL(m_urlText->Text());
    }
    void OpenLocalFile() { m_webViewUI->LoadLocalFile("webview", "test.html"); }
    // Sends the typed text to the page, as a JSON string, which is also a valid string of its script.
    void SendData() {
        if (!m_webViewUI->IsVisible()) return debug::MenuNote::Show(Object().GetStage(), "Open a page first.");
        // Typing say "hi" runs receiveData("say \"hi\""); without the escapes the typed quotes
        // would end the string early.
        m_webViewUI->EvaluateJS("receiveData(" + engine::WriteJson(m_webViewData->Text()) + ")");
    }

    // A web view starts hidden, so a page stays unseen until it has loaded.
    void OnLoaded(const std::string&) { m_webViewUI->Show(); }
    void OnData(const std::string& data) { m_webViewData->SetText(data); }

    engine::Ref<engine::TextField> m_urlText, m_webViewData;
    engine::Ref<WebViewUI> m_webViewUI;
};

const engine::Registered<WebViewTestUI> s_webViewTestUI;

}  // namespace

}  // namespace web_view
