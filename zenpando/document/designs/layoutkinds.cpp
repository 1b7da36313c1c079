/*
 * Translates between layout kinds, their Chinese names and the host's layout codes. One table
 * serves the lookups in both directions, so a kind gets its name and code by a single row. Kinds
 * without a row give an empty name and LayoutUnset.
 */
#include "zenpando/document/designs/layoutkinds.h"

#include "host/document/design.h"

#include <algorithm>

namespace
{

struct Row {
    LayoutKind kind;
    const char* name;
    LayoutCode code;
};

// Codes repeat, for example LayoutBlank for Contents and Blank, so a code can't be turned back
// into a kind. Names are UTF-8 and are matched literally.
constexpr Row rows[] = {
    {LayoutKind::Title, "标题幻灯片", LayoutTitle},
    {LayoutKind::Contents, "目录", LayoutBlank},
    {LayoutKind::SectionHeader, "节标题", LayoutSectionHeader},
    {LayoutKind::TwoContents, "两栏内容", LayoutTwoObjects},
    {LayoutKind::Comparison, "比较", LayoutComparison},
    {LayoutKind::TitleOnly, "仅标题", LayoutTitleOnly},
    {LayoutKind::Blank, "空白", LayoutBlank},
    {LayoutKind::ContentOnly, "仅内容", LayoutLargeObject},
    {LayoutKind::TitleAndSubtitle, "标题和副标题", LayoutTitleOnly},
    {LayoutKind::TitleAndContent, "标题和内容", LayoutObject},
    {LayoutKind::PictureCaption, "图片与标题", LayoutPictureCaption},
    {LayoutKind::VerticalText, "标题和竖排文字", LayoutVerticalText},
    {LayoutKind::VerticalTitle, "垂直排列标题与文本", LayoutVerticalTitle},
    {LayoutKind::End, "末尾幻灯片", LayoutCustom},
};

const Row* rowOf(int kind)
{
    const Row* row = std::ranges::find(rows, LayoutKind(kind), &Row::kind);
    return row == std::end(rows) ? nullptr : row;
}

} // namespace

QString layoutNameOfType(int kind)
{
    const Row* row = rowOf(kind);
    return row ? QString::fromUtf8(row->name) : QString();
}

int layoutTypeFromName(const QString& name)
{
    // A name matches whole, or anywhere after its first underscore: "1_目录" gives Contents, but
    // "目录_1" gives Unknown. If several names follow the underscore, the lowest row wins, as the
    // search runs upwards.
    const int underscore = name.indexOf(QLatin1Char('_'));
    for (auto row = std::rbegin(rows); row != std::rend(rows); ++row)
        if (const QString known = QString::fromUtf8(row->name);
            name == known || (underscore >= 0 && name.indexOf(known, underscore) >= 0))
            return int(row->kind);
    return int(LayoutKind::Unknown);
}

int hostCodeOfLayoutType(int kind)
{
    const Row* row = rowOf(kind);
    return row ? row->code : LayoutUnset;
}

bool isSpecialPageLayoutType(int kind)
{
    // Decided apart from the table, so a new row is not special until it is named here.
    const auto known = LayoutKind(kind);
    return known == LayoutKind::Title || known == LayoutKind::SectionHeader || known == LayoutKind::Contents ||
           known == LayoutKind::End;
}
