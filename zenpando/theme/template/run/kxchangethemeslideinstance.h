// One slide's part in a theme change. The controller owns it, and tells it what kind of slide it has.
#pragma once

#include "zenpando/theme/template/slide/template_slide.h"

#include <QObject>

class KxChangeThemeController;

namespace slide_theme
{
class ChangeThemeContext;
}

class KxChangeThemeSlideInstance : public QObject
{
    Q_OBJECT
public:
    enum Status { Created = -1, Running = 0, Applied = 1, Failed = 2 };

    KxChangeThemeSlideInstance(std::shared_ptr<slide_theme::ChangeThemeContext> context,
                               const ThemeTemplateOptions* options, int slideIndex, const QString& pageKind);

    int slideIndex() const { return m_slideIndex; }
    QString pageKind() const { return m_page.kind; } // empty for a slide that was not recognised
    int status() const { return m_status; }
    bool isDone() const { return m_status == Applied || m_status == Failed; }
    const theme_template::SlideOutcome& outcome() const { return m_outcome; }

    void setSectionNumber(int number) { m_page.sectionNumber = number; }
    void setContentsItemCount(int count) { m_page.contentsItemCount = count; }
    void setContentsOffset(int offset) { m_page.contentsOffset = offset; }

    // Changes the slide wholly or not at all, and says so. An agenda whose file hasn't come asks the controller for it
    // and says nothing: it is run again.
    void run(KxChangeThemeController& controller);

signals:
    void finished(int slideIndex, int status);

private:
    HRESULT applyTheme(KxChangeThemeController& controller);
    void finish(Status status);

    std::shared_ptr<slide_theme::ChangeThemeContext> m_context;
    const ThemeTemplateOptions* m_options;
    int m_slideIndex;
    Status m_status = Created;
    theme_template::TemplatePage m_page;
    theme_template::SlideOutcome m_outcome;
};
