<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>beautify text box</source>
        <comment>ZenBeautify_BeautifyTextBox</comment>
        <translation>Text Style</translation>
    </message>
    <message>
        <source>select outline</source>
        <comment>ZenBeautify_SelectOutline</comment>
        <translation>Outline Level</translation>
    </message>
</context>
</TS>
