// What the controller of a theme change, its tasks and its slides share: the user's presentation and the theme.
#pragma once

#include "zenpando/document/designs/templatadata.h"
#include "zenpando/theme/oneclick/theme_records.h"

class _Slide;

namespace slide_theme
{

class ChangeThemeContext
{
public:
    explicit ChangeThemeContext(_Presentation* target);

    _Presentation* presentation() const; // null once it is closed

    void setTemplate(const TemplataData& data, bool flag);
    const TemplataData& templateData() const { return m_templateData; }
    bool templateFlag() const { return m_templateFlag; }

    // The first call brings the theme's design into the presentation, inside the caller's step, and gives the theme's
    // slides the size of the user's.
    bool openTemplate();
    Design* templateDesign() const { return m_templateDesign; } // null before that
    _Slide* templateSlide(const QString& pageKind) const;       // the first of its kind; null without one

    void setContentsTemplates(const ThemeTemplateParams& templates) { m_contentsTemplates = templates; }
    ThemeTemplateParams& contentsTemplates() { return m_contentsTemplates; }

    // The slides that take part, by their indexes from 0.
    void addSlides(const std::vector<int>& indexes);
    bool hasSlide(int index) const { return m_slideIds.contains(index); }
    bool isEmpty() const { return m_slideIds.isEmpty(); }
    _Slide* slide(int index) const;               // wherever it stands by now; null when it is gone
    int contentsItemCount(int index) const;       // the highest number that the tags give an item; 1 at least
    QStringList contentsEntries(int index) const; // the words of its items, in their order

    // Of all sections of the presentation, chosen or not, by the ids of their slides. One that shows a number keeps it,
    // unless an earlier one has the same; others that count go on from the section before.
    QHash<int, int> sectionNumbers() const;

private:
    _Presentation* m_target;
    std::weak_ptr<const void> m_targetLife;
    TemplataData m_templateData;
    bool m_templateFlag = false;
    Design* m_templateDesign = nullptr;
    ThemeTemplateParams m_contentsTemplates;
    QHash<int, int> m_slideIds;
};

} // namespace slide_theme
