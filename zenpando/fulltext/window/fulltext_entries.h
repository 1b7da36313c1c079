// How features open the beautifying of the whole document.
#pragma once

#include <QVariantMap>

// The tabs, in their order. The first opens the window that works here, the others the dialog that works online.
enum class FullTextTab { Skin, Layout, Color, Font };

FullTextTab fullTextTab(int index);            // the first for any other number
FullTextTab fullTextTab(const QString& name);  // "skin", "layout", "color", "font"; the first for any other name
QString fullTextTabName(FullTextTab tab);

// "transferData" tells where from: its "source" and "sub_source". Returns when the window that works here is closed,
// at once with the dialog.
void openFullTextBeautifyDialog(const QVariantMap& parameters, FullTextTab tab);
void openFullTextBeautifyBySource(const QString& source); // the first tab, reported as a click
