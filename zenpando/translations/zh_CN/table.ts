<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>change table skin</source>
        <comment>ZenBeautify_ChangeTableSkin</comment>
        <translation>更改表格样式</translation>
    </message>
</context>
</TS>
