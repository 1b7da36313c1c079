<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>KxThemeColorsBeautifyCommand</name>
    <message>
        <source>ColorScheme</source>
        <translation>Colors</translation>
    </message>
    <message>
        <source>SmartColorScheme</source>
        <translation>Give the slides other colors</translation>
    </message>
</context>
<context>
    <name>KxThemeColorsApplyWindow</name>
    <message>
        <source>applying slide, Please wait.</source>
        <translation>Changing the slides…</translation>
    </message>
</context>
<context>
    <name>SchemeController</name>
    <message>
        <source>These slides look as before: they show no theme colors.</source>
        <translation>These slides show no colors of the theme. They look as before.</translation>
    </message>
    <message>
        <source>Apply failure, please retry.</source>
        <translation>The slides weren't changed. Try again?</translation>
    </message>
</context>
<context>
    <name>KxSpinWaitingWidget</name>
    <message>
        <source>loading...</source>
        <translation>Loading…</translation>
    </message>
</context>
<context>
    <name>KxPomraProgressDialog</name>
    <message>
        <source>cancel</source>
        <translation>Cancel</translation>
    </message>
</context>
<context>
    <name>KxUnitedFontProgressDialog</name>
    <message>
        <source>%1% ( %2 Page / %3 Pages )</source>
        <translation>%1% (%2 of %3 slides)</translation>
    </message>
</context>
<context>
    <name>KxThemeFontsBeautifyController</name>
    <message>
        <source>beautify working, please wait a while...</source>
        <translation>Changing the fonts…</translation>
    </message>
    <message>
        <source>finished, click to apply</source>
        <translation>This is how it looks. Apply it to the slides?</translation>
    </message>
    <message>
        <source>immediate use</source>
        <translation>Apply</translation>
    </message>
</context>
<context>
    <name>KxPandoUnitedFontGalleryCommand</name>
    <message>
        <source>UnitedFont</source>
        <translation>Give the slides one pair of fonts</translation>
    </message>
</context>
<context>
    <name>picture_data::PictureDataHelper</name>
    <message>
        <source>slide</source>
        <translation>Slide </translation>
    </message>
    <message>
        <source>master</source>
        <translation>Master </translation>
    </message>
</context>
<context>
    <name>KColorCombobox</name>
    <message>
        <source>&amp;More Color...</source>
        <translation>&amp;More Colors…</translation>
    </message>
    <message>
        <source>Snapper Color(&amp;E)</source>
        <translation>Pick from the Screen(&amp;E)</translation>
    </message>
</context>
<context>
    <name>KxCustomFontPreviewImgWgt</name>
    <message>
        <source>1.this is a content</source>
        <translation>1. The first thing to say</translation>
    </message>
    <message>
        <source>2.this is a content</source>
        <translation>2. And one more</translation>
    </message>
</context>
</TS>
