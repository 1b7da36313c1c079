<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>StyleClone</source>
        <comment>ZenPando_StyleClone</comment>
        <translation>风格克隆</translation>
    </message>
</context>
<context>
    <name>KThemeFileOpener</name>
    <message>
        <source>Select file</source>
        <translation>选择文件</translation>
    </message>
    <message>
        <source>Presentations</source>
        <translation>演示文稿</translation>
    </message>
</context>
<context>
    <name>doc_to_theme::KxDocToThemeScheduleJsapi</name>
    <message>
        <source>file too large</source>
        <translation>文件过大</translation>
    </message>
    <message>
        <source>open file error</source>
        <translation>现在无法更改演示文稿</translation>
    </message>
</context>
</TS>
