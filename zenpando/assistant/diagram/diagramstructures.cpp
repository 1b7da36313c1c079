/*
 * Answers all questions about a structure from one table, which links its type to its number in
 * content trees, its name on the server, its Chinese key and message, its title and its button
 * word. The lookups differ only in the test they hand to findStructure(), and a structure that
 * isn't found becomes -1, None or an empty string. Texts stay untranslated in the table and are
 * translated on each call.
 */
#include "zenpando/assistant/diagram/diagramstructures.h"

#include <QCoreApplication>

#include <algorithm>

using Type = DiagramStructureType;

namespace
{

struct Structure {
    Type type;
    // Not the value of the enum: Parallel is 1 there and 0 here, Hierarchy 9 and 6. Convert with
    // the two functions below, never with a cast.
    int index;
    const char* onServer;
    QString key;     // of the chat's buttons
    QString message; // with which a chat's answer begins
    const char* title;
    const char* word; // null: it has no button
};

// Built on the first call and never changed after, so pointers to its entries stay valid. The
// order of the entries is also the order of the button words.
const std::vector<Structure>& structures()
{
    static const std::vector<Structure> all{
        {Type::Parallel, 0, "parallel", QStringLiteral("并列"), QStringLiteral("并列结构"),
         QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "Converted to side-by-side diagram for you"),
         QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "parallel")},
        {Type::Step, 1, "steps", QStringLiteral("步骤"), QStringLiteral("步骤结构"),
         QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "Converted to a step-by-step diagram for you"),
         QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "step")},
        {Type::Circulation, 2, "cycle", QStringLiteral("循环"), QStringLiteral("循环结构"),
         QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "Converted to a circular structure diagram for you"),
         QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "circulation")},
        {Type::Pyramid, 3, "pyramid", QStringLiteral("金字塔"), QStringLiteral("金字塔结构"),
         QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "Has been converted to a pyramid structure diagram for you"),
         QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "pyramid")},
        {Type::Distribution, 4, "centre", QStringLiteral("总分式"), QStringLiteral("总分式结构"),
         QT_TRANSLATE_NOOP("AITextToSmartArtFunc",
                           "It has been converted into a total score structure diagram for you"),
         QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "distribution")},
        {Type::Contrast, 5, "contrast", QStringLiteral("对比"), QStringLiteral("对比结构"),
         QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "Converted to a contrast structure diagram for you"), nullptr},
        {Type::Hierarchy, 6, "", QStringLiteral("层次"), QStringLiteral("层次结构"),
         QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "Converted to a hierarchy diagram for you"),
         QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "hierarchy")},
    };
    return all;
}

template<class Test>
const Structure* findStructure(const Test& test)
{
    const auto found = std::find_if(structures().begin(), structures().end(), test);
    return found == structures().end() ? nullptr : &*found;
}

// QT_TRANSLATE_NOOP only marks a text for translation. The lookup happens here, under the same
// context as in the table; with another one the text would come back untranslated.
QString translated(const char* text)
{
    return QCoreApplication::translate("AITextToSmartArtFunc", text);
}

} // namespace

int structureIndexFromType(Type type)
{
    const Structure* found = findStructure([type](const Structure& one) { return one.type == type; });
    return found ? found->index : -1;
}

Type structureTypeFromIndex(int index)
{
    const Structure* found = findStructure([index](const Structure& one) { return one.index == index; });
    return found ? found->type : Type::None;
}

// The Chinese key has to match exactly, the translated word in any case. Contrast has no word, so
// only its key leads to it, and the null check must stay before the translation.
Type structureFromActionKey(const QString& key)
{
    const Structure* found = findStructure([&](const Structure& one) {
        return key == one.key || (one.word && key.compare(translated(one.word), Qt::CaseInsensitive) == 0);
    });
    return found ? found->type : Type::None;
}

// Only the beginning counts, so further text may follow the name. No message in the table begins
// with another one, so their order doesn't matter here.
Type structureFromMessage(const QString& message)
{
    const Structure* found = findStructure([&](const Structure& one) { return message.startsWith(one.message); });
    return found ? found->type : Type::None;
}

// Empty for None and also for Hierarchy, which has an entry but no name on the server.
QString structureOnServer(Type type)
{
    const Structure* found = findStructure([type](const Structure& one) { return one.type == type; });
    return found ? QString::fromLatin1(found->onServer) : QString();
}

QString structureResultTitle(Type type)
{
    const Structure* found = findStructure([type](const Structure& one) { return one.type == type; });
    return found ? translated(found->title) : QString();
}

// Six words for seven structures, as Contrast is left out. structureFromActionKey() understands
// each of them as long as the language stays the same.
QStringList structureSubTexts()
{
    QStringList words;
    for (const Structure& one : structures())
        if (one.word)
            words.append(translated(one.word));
    return words;
}
