<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>KxSmartBeautifyPreviewWidget</name>
    <message>
        <source>previewing</source>
        <translation>预览中</translation>
    </message>
</context>
</TS>
