// The layouts that every theme has. Themes and slides find each other by their names, which are the same in every
// language.
#pragma once

#include <QString>

#include <array>

// Up to 36 they are the host's codes of layouts.
enum class LayoutKind : int {
    Unknown = -2,
    Title = 1,
    TitleOnly = 11,
    Blank = 12,
    VerticalText = 25,
    VerticalTitle = 27,
    TwoContents = 29,
    SectionHeader = 33,
    Comparison = 34,
    TitleAndContent = 35,
    PictureCaption = 36,
    Contents = 42,
    ContentOnly = 43,
    TitleAndSubtitle = 44,
    End = 45
};

// In the order in which a theme's master holds them.
inline constexpr std::array standardLayoutKinds{
    LayoutKind::Title,       LayoutKind::TitleAndContent,  LayoutKind::Contents,  LayoutKind::SectionHeader,
    LayoutKind::TwoContents, LayoutKind::Comparison,       LayoutKind::TitleOnly, LayoutKind::Blank,
    LayoutKind::ContentOnly, LayoutKind::TitleAndSubtitle, LayoutKind::End};

QString layoutNameOfType(int kind);          // empty for an unknown one
int layoutTypeFromName(const QString& name); // also of copies, such as "1_目录"; -2 for other names
int hostCodeOfLayoutType(int kind);          // that such a layout is made from; -2 for an unknown one
bool isSpecialPageLayoutType(int kind);      // cover, section, contents, end
