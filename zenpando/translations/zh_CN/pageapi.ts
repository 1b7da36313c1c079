<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>KxSmartBeautifyJsApiBase</name>
    <message>
        <source>Smart beautify</source>
        <translation>智能美化</translation>
    </message>
</context>
<context>
    <name>KxSmartBeautifyPreviewBridge</name>
    <message>
        <source>With animation effect after application</source>
        <translation>应用后带动画效果</translation>
    </message>
</context>
</TS>
