// Pages through the slides of the presentation that was active when this was made.
#pragma once

#include <QObject>

namespace slide_theme
{

class ThemeToastSelectPages : public QObject
{
public:
    explicit ThemeToastSelectPages(QObject* parent);

    // Has the selection moved?
    bool previousPage() { return moveBy(-1); }
    bool nextPage() { return moveBy(1); }

private:
    bool moveBy(int slides);

    const quint32 m_presentationId;
};

} // namespace slide_theme
