<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>change slide theme color</source>
        <comment>ZenBeautify_ChangeSlideThemeColor</comment>
        <translation>更改幻灯片主题颜色</translation>
    </message>
</context>
</TS>
