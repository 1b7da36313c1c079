<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<!-- Only for source texts that are no words for people. -->
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>KxThemeShowWidgetCommand</name>
    <message>
        <source>changeTheme</source>
        <translation>Themes</translation>
    </message>
    <message>
        <source>changeColor</source>
        <translation>Colors</translation>
    </message>
    <message>
        <source>changeFont</source>
        <translation>Fonts</translation>
    </message>
    <message>
        <source>feedback question</source>
        <translation>Feedback</translation>
    </message>
    <message>
        <source>switch to dialog</source>
        <translation>Switch to a window</translation>
    </message>
</context>
<context>
    <name>KxThemeShowWidgetCommandVy</name>
    <message>
        <source>changeTheme</source>
        <translation>Themes</translation>
    </message>
</context>
<context>
    <name>KxThemeSettingsWidgetBase</name>
    <message>
        <source>allow auto switch</source>
        <translation>Open by itself</translation>
    </message>
</context>
<context>
    <name>KxThemeSettingsWidget</name>
    <message>
        <source>set default mode popup</source>
        <translation>Open as a window</translation>
    </message>
    <message>
        <source>set default mode task pane</source>
        <translation>Open beside the slide</translation>
    </message>
</context>
<context>
    <name>KxThemeMoreWidget</name>
    <message>
        <source>Setting</source>
        <translation>Settings</translation>
    </message>
    <message>
        <source>Set default mode popup</source>
        <translation>Open as a window</translation>
    </message>
    <message>
        <source>Set default mode task pane</source>
        <translation>Open beside the slide</translation>
    </message>
</context>
<context>
    <name>KxPandoChangeThemeInlineItem</name>
    <message>
        <source>retry</source>
        <translation>Retry</translation>
    </message>
</context>
<context>
    <name>KxSmartBeautifyPreviewWidget</name>
    <message>
        <source>previewing</source>
        <translation>Preview</translation>
    </message>
</context>
<context>
    <name>slide_theme::ThemeToastProgress</name>
    <message>
        <source>stop Esc</source>
        <translation>Stop (Esc)</translation>
    </message>
</context>
<context>
    <name>slide_theme::ThemeToastFailed</name>
    <message>
        <source>retry</source>
        <translation>Retry</translation>
    </message>
</context>
<context>
    <name>slide_theme::ThemeToastQWidget</name>
    <message>
        <source>download font ...</source>
        <translation>Fetching fonts…</translation>
    </message>
</context>
<context>
    <name>KxSmartBeautifyCustomPane</name>
    <message>
        <source>waiting widget loading...</source>
        <translation>Loading…</translation>
    </message>
</context>
<context>
    <name>KxSmartBeautifyErrorPane</name>
    <message>
        <source>retry</source>
        <translation>Retry</translation>
    </message>
</context>
<context>
    <name>KxBeautifyToastWidget</name>
    <message>
        <source>beautify working, please wait a while...</source>
        <translation>Beautifying, please wait…</translation>
    </message>
    <message>
        <source>beautify working, replace slide...</source>
        <translation>Beautifying, the slide will be replaced…</translation>
    </message>
    <message>
        <source>finished, click to apply</source>
        <translation>Finished, click to apply</translation>
    </message>
    <message>
        <source>finished, click to replace</source>
        <translation>Finished, click to replace</translation>
    </message>
    <message>
        <source>load fail, please retry.</source>
        <translation>Loading failed, please retry.</translation>
    </message>
    <message>
        <source>no beautify result.</source>
        <translation>No design fits.</translation>
    </message>
    <message>
        <source>cancel</source>
        <translation>Cancel</translation>
    </message>
    <message>
        <source>stop with esc</source>
        <translation>Stop with Esc</translation>
    </message>
    <message>
        <source>previous slide</source>
        <translation>Previous slide</translation>
    </message>
    <message>
        <source>next slide</source>
        <translation>Next slide</translation>
    </message>
    <message>
        <source>retry</source>
        <translation>Retry</translation>
    </message>
    <message>
        <source>change</source>
        <translation>Another one</translation>
    </message>
    <message>
        <source>apply</source>
        <translation>Apply</translation>
    </message>
</context>
<context>
    <name>KxBeautifyApplyButton</name>
    <message>
        <source>apply</source>
        <translation>Apply</translation>
    </message>
</context>
<context>
    <name>KxBeautifyProgressWidget</name>
    <message>
        <source>download</source>
        <translation>Downloading</translation>
    </message>
    <message>
        <source>page %1/sum %2 page</source>
        <translation>Page %1 of %2</translation>
    </message>
    <message>
        <source>download fail %1 page</source>
        <translation>%1 pages failed</translation>
    </message>
    <message>
        <source>retry</source>
        <translation>Retry</translation>
    </message>
</context>
<context>
    <name>zenpando_translate</name>
    <message>
        <source>beautify special document</source>
        <translation>Beautify document</translation>
    </message>
    <message>
        <source>change diagram style</source>
        <translation>Change the diagram style</translation>
    </message>
    <message>
        <source>change diagram num</source>
        <translation>Change the number of items</translation>
    </message>
    <message>
        <source>intelligent layout</source>
        <translation>Smart layout</translation>
    </message>
    <message>
        <source>ChangeTheme</source>
        <translation>Change theme</translation>
    </message>
    <message>
        <source>change layout</source>
        <translation>Change layout</translation>
    </message>
</context>
</TS>
