<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>StyleClone</source>
        <comment>ZenPando_StyleClone</comment>
        <translation>Style Clone</translation>
    </message>
</context>
<context>
    <name>doc_to_theme::KxDocToThemeScheduleJsapi</name>
    <message>
        <source>file too large</source>
        <translation>The file is too large</translation>
    </message>
    <message>
        <source>open file error</source>
        <translation>The presentation can't be changed now</translation>
    </message>
</context>
</TS>
