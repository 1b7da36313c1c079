// How characters or a paragraph look: values by identifier, own ones and beneath them the inherited ones.
// A set is a copy; changes reach the text when it is applied to a range, and only its own values are applied.
#pragma once

#include "host/drawing/effects.h"
#include "host/drawing/fill.h"
#include "host/drawing/outline.h"

#include <QByteArray>
#include <QString>

#include <map>
#include <memory>
#include <set>
#include <variant>
#include <vector>

namespace package
{
class Package;
}

class KTextPropBase;

namespace text
{

// Identifiers of characters' properties. Those of paragraphs reuse the same numbers: the kind of the set decides.
enum RunProperty : quint32 {
    RunItalic = 0xE0000003,
    RunUnderline = 0xE0000004, // 0 none, 1 single, others see underlineNames
    RunStrike = 0xE0000005,    // 0 none, 1 single, 2 double
    RunLanguage = 0xE0000006,
    RunKerning = 0xE0000007, // smallest size that is kerned, twips
    RunSize = 0xE0000008,    // twips
    RunBold = 0xE000000A,
    RunSpacing = 0xE000000B, // twips
    RunSecondLanguage = 0xE000000C,
    RunNoProofing = 0xE000000D,
    RunLatinFace = 0xE000000E,
    RunEastAsianFace = 0xE000000F,
    RunBaseline = 0xE0000010, // thousandths of a percent of the size, up is positive
    RunComplexFace = 0xE0000011,
    RunSymbolFace = 0xE0000014,
    RunHighlight = 0xE0000015,
    RunSpellingMark = 0xE0000017,
    RunCapitals = 0xE0000019, // 0 none, 1 small, 2 all
    RunDirtyMark = 0xE000001F,
    RunUprightDigits = 0xE0000022,
    RunEqualHeight = 0xE0000025,
    RunFill = 0xB0000009,
    RunUnderlineLine = 0xB0000012,
    RunUnderlineFill = 0xB0000013,
    RunHoverLink = 0xB0000023,
    RunOutline = 0xB0000024,
    RunEffects = 0xB0000026,
    RunClickLink = 0xA0000002,
    RunBookmark = 0xF0000016,
    RunExtensions = 0xF0000018
};

enum ParagraphProperty : quint32 {
    BulletKindProperty = 0xE0000002, // 0 none, 1 character, 2 numbered, 3 picture
    BulletColorFollows = 0xE0000004,
    BulletSizeFollows = 0xE0000005,
    BulletCharacterProperty = 0xE0000006, // code of the character
    BulletFont = 0xE0000007,
    BulletSize = 0xE0000008, // percent of the text's size; points as negative numbers
    BulletNumberingStyle = 0xE0000009,
    LineSpacing = 0xE000000C, // spacing values are packed, see spacingInLines
    SpaceBefore = 0xE000000D,
    SpaceAfter = 0xE000000E,
    LeftIndent = 0xE000000F,
    ParagraphAlignment = 0xE0000010, // 1 left, 2 centre, 3 right, 4 justified, 5 distributed
    FirstLineIndent = 0xE0000011,
    RightIndent = 0xE0000012,
    DefaultTab = 0xE0000013,
    TextDistance = 0xE0000014, // from the bullet to the text, twips
    OutlineLevel = 0xE0000015, // 0 to 8
    BulletStartNumber = 0xE0000016,
    RightToLeft = 0xE0000018,
    LineBreakRules = 0xE0000019,
    BulletListLevel = 0xE000001A,
    BulletListIndex = 0xE000001C,
    BulletFontFollows = 0xE000001D,
    HangingPunctuation = 0xE000001E,
    BulletColor = 0xB000000A,
    BulletPicture = 0xB000000B,
    Tabs = 0xA000001B
};

// A distance that counts lines or points. Stored packed: the lowest bits tell the unit.
struct Spacing {
    double value = -1;
    bool inLines = true;

    int packed(ParagraphProperty which) const;
    static Spacing unpacked(int value, ParagraphProperty which);
};

// Links, tabs, extensions: elements that are kept as written, with what their relationships lead to.
struct WrittenElement {
    struct Link {
        QByteArray id;
        QString type;
        QString target; // an external address, or the name of a part of "package"
        const package::Package* package = nullptr;
        std::string jumpMark; // what other packages get in place of a link to a slide

        bool operator==(const Link&) const = default;
    };
    QByteArray xml;
    std::vector<Link> links;

    bool operator==(const WrittenElement&) const = default;
};

using PropertyValue = std::variant<int, QString, drawing::Color, drawing::Fill, drawing::Outline, drawing::EffectList,
                                   drawing::Blip, WrittenElement>;

class PropertySet
{
public:
    enum class Kind { Run, Paragraph };
    using Values = std::map<quint32, PropertyValue>;

    explicit PropertySet(Kind kind = Kind::Run)
        : m_kind(kind)
    {
    }
    PropertySet(Kind kind, Values own, std::shared_ptr<const Values> inherited);

    Kind kind() const { return m_kind; }

    // Plain values: the own, else the inherited one; -1 when set nowhere, and for values that are no numbers.
    // (The size: 360 with present = false.)
    int get(quint32 id, bool* present = nullptr) const;
    void set(quint32 id, int value); // an inherited value becomes an own one
    // Faces, languages, bullet fonts: texts; empty when set nowhere.
    QString text(quint32 id) const;
    void setText(quint32 id, const QString& value);
    // Values of any kind.
    bool has(quint32 id) const { return find(id) != nullptr; }
    bool isOwn(quint32 id) const;
    void pin(quint32 id); // makes the inherited value an own one
    void clear(quint32 id);
    const PropertyValue* find(quint32 id) const; // own, else inherited
    void put(quint32 id, PropertyValue value);
    template<class T>
    T value(quint32 id) const
    {
        const PropertyValue* found = find(id);
        const T* typed = found ? std::get_if<T>(found) : nullptr;
        return typed ? *typed : T();
    }

    int size() const { return get(RunSize); } // twips
    void setSize(int twips) { set(RunSize, twips); }
    drawing::Fill fill() const { return value<drawing::Fill>(RunFill); }
    void setFill(const drawing::Fill& fill) { put(RunFill, fill); }

    int level() const { return get(OutlineLevel); } // 0 to 8
    void setLevel(int level) { set(OutlineLevel, level); }
    int bulletKind() const { return get(BulletKindProperty); } // 0 none, 1 character, 2 numbered, 3 picture
    void setBulletKind(int kind) { set(BulletKindProperty, kind); }
    Spacing spacing(ParagraphProperty which) const { return Spacing::unpacked(get(which), which); }
    void setSpacing(ParagraphProperty which, Spacing spacing) { set(which, spacing.packed(which)); }
    // Takes the numbering of a list of the body that the set will be applied to.
    void setNumberingList(int index);

    const Values& own() const { return m_own; }
    // Taken out by ClearProps: stays as it is on the range even when missing values are cleared there.
    bool isLeftAlone(quint32 id) const { return m_leftAlone.count(id) > 0; }

private:
    friend class ::KTextPropBase;

    Kind m_kind;
    Values m_own;
    std::shared_ptr<const Values> m_inherited;
    std::set<quint32> m_leftAlone;
};

} // namespace text

// Takes values out of a set, so that the range it is applied to keeps its own ones.
class KTextPropBase
{
public:
    static void ClearProps(text::PropertySet& set, const std::vector<quint32>& ids);
};
