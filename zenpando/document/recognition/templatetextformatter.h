// Gives the paragraphs of one text, from its first to its last, the look of a template's text. Where that lacks a level
// or a bullet, the sample texts of a reference file lend one; without them the user's own bullet stays.
#pragma once

#include "zenpando/document/recognition/paragraph_formats.h"
#include "zenpando/document/recognition/paragraph_levels.h"

#include <QMap>

#include <array>
#include <functional>
#include <optional>

class _Presentation;

namespace BEAUTIFYDOCUMENT
{

class TemplateTextFormatter
{
public:
    struct Samples {
        std::function<_Presentation*()> file; // asked only when a sample is needed; may answer null
        QString textPartId;
    };

    // Without an outline type the template's paragraphs are taken as they are, whatever bullets the user has.
    TemplateTextFormatter(TextLook look, std::optional<OutlineType> type, Samples samples);

    // Both are meant to be applied with clearMissingValues.
    text::PropertySet formatParagraphFromTemplate(const text::PropertySet& userParagraph);
    text::PropertySet runFormat(const text::PropertySet& userParagraph);

private:
    std::optional<int> wantedBullet(int level, int userBullet) const; // no value: a plain paragraph
    text::PropertySet chooseFormat(const text::PropertySet& user);
    text::PropertySet withOwnBullet(const text::PropertySet& user) const;
    std::optional<text::PropertySet> findSampleParagraph(int level, int bulletKind);
    const text::PropertySet* findSampleParagraphRun(int level, int bulletKind);
    const std::vector<TextLook>& sampleTexts();
    bool isUsedOnAnotherLevel(const text::PropertySet& bullet, int level) const;
    void carryParagraphNumbering(const text::PropertySet& user, text::PropertySet& format);
    void alignWithTitle(text::PropertySet& format);

    TextLook m_look;
    std::optional<OutlineType> m_type;
    Samples m_samples;
    std::optional<std::vector<TextLook>> m_sampleTexts;
    QMap<int, QString> m_bulletNames;                      // by level
    std::array<int, paragraphLevelCount> m_firstNumbers{}; // of the lists that are running; 0 = none
    int m_subBullet = 0;                                   // the kind that the user has below the top level
    int m_titleIndent = 0;
};

} // namespace BEAUTIFYDOCUMENT
