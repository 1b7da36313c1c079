<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>year</source>
        <translation>年</translation>
    </message>
</context>
</TS>
