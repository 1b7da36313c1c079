// What all pages and tiles of themes share: the live page APIs, the form in which the page opens, and the one change of
// theme that may be under way. A new change first deletes the one before, which takes it back.
#pragma once

#include <QObject>
#include <QVariantMap>

#include <memory>

class KMainWindow;
class KxThemeJsApi;
class _Presentation;

namespace slide_theme
{
class IOneClickThemeService;
}
namespace theme
{
class KxApplyTheme;
class KxThemeReplaceDoc;
class ThemeChange;
} // namespace theme

enum ThemeWidgetType { ThemeInWindow = 0, ThemeInPane = 1 }; // the values go to pages

class ChangeThemeSettingsStore : public QObject
{
    Q_OBJECT

public:
    ChangeThemeSettingsStore();
    ~ChangeThemeSettingsStore() override;

    void addApi(KxThemeJsApi* api) { m_apis.append(api); }
    void removeApi(KxThemeJsApi* api) { m_apis.removeAll(api); }
    void broadcast(const KxThemeJsApi* sender, const QString& function, const QString& data) const; // to all others

    ThemeWidgetType widgetType() const { return m_widgetType; }
    void setWidgetType(const KxThemeJsApi* sender, int type); // other numbers change nothing
    void orderStatusList(const KMainWindow* window) const;    // the chosen form comes first
    void setTitleUnit(const KxThemeJsApi* sender, bool flag);

    // For a page, with the theme's record: all live pages hear how it goes on. A blank presentation, or one without
    // indexes, gets the theme's own slides. False when nothing has started.
    bool applyTemplate(KxThemeJsApi& caller, _Presentation& presentation, const std::vector<int>& indexes,
                       const QVariantMap& record, const QVariantMap& args, qint64 startTime);
    // For a tile: all slides take the theme whose number is the parameter "resource_id".
    void applyById(_Presentation& presentation, const QVariantMap& params);
    std::shared_ptr<slide_theme::IOneClickThemeService> beginOneClick(bool specify, const QString& entrance);

private:
    void dropChange(const KxThemeJsApi* caller = nullptr);
    void createApplyObject(_Presentation& presentation, const std::vector<int>& indexes, bool isTitleUnit);
    void createReplaceObject();
    void connectPages(theme::ThemeChange& change, KxThemeJsApi& caller);

    QList<KxThemeJsApi*> m_apis;
    ThemeWidgetType m_widgetType = ThemeInWindow;
    std::unique_ptr<theme::KxApplyTheme> m_applyObject;
    std::unique_ptr<theme::KxThemeReplaceDoc> m_replaceDoc;
    std::shared_ptr<slide_theme::IOneClickThemeService> m_oneClickService;
};

ChangeThemeSettingsStore* changeThemeSettingsStore(); // null once the module is being unloaded
ThemeWidgetType changeThemeWidgetType();
// There is none, a slide show runs, another view is open, or the presentation can't be edited. For all ways to a theme.
bool isThemeChangeRefused(const _Presentation* presentation);
