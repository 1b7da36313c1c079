<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>KxBeautifyDocumentJsApi</name>
    <message>
        <source>Custom</source>
        <translation>自定义</translation>
    </message>
    <message>
        <source>saveColor</source>
        <translation>保存的配色</translation>
    </message>
    <message>
        <source>Delete colors</source>
        <translation>删除配色</translation>
    </message>
    <message>
        <source>Do you want to delete "%1" custom colors ?</source>
        <translation>是否删除自定义配色“%1”？</translation>
    </message>
    <message>
        <source>Delete theme fonts</source>
        <translation>删除主题字体</translation>
    </message>
    <message>
        <source>Do you want to delete "%1" custom theme fonts ?</source>
        <translation>是否删除自定义主题字体“%1”？</translation>
    </message>
</context>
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
