<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>beautify text box</source>
        <comment>ZenBeautify_BeautifyTextBox</comment>
        <translation>美化文本框</translation>
    </message>
</context>
</TS>
