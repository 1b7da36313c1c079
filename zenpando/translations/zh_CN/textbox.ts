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
    <message>
        <source>select outline</source>
        <comment>ZenBeautify_SelectOutline</comment>
        <translation>大纲级别</translation>
    </message>
    <message>
        <source>Level 1 Outline</source>
        <comment>KxPandoSelectOutline_1</comment>
        <translation>一级大纲</translation>
    </message>
    <message>
        <source>Level 2 Outline</source>
        <comment>KxPandoSelectOutline_2</comment>
        <translation>二级大纲</translation>
    </message>
    <message>
        <source>Level 3 Outline</source>
        <comment>KxPandoSelectOutline_3</comment>
        <translation>三级大纲</translation>
    </message>
    <message>
        <source>Level 4 Outline</source>
        <comment>KxPandoSelectOutline_4</comment>
        <translation>四级大纲</translation>
    </message>
    <message>
        <source>Level 5 Outline</source>
        <comment>KxPandoSelectOutline_5</comment>
        <translation>五级大纲</translation>
    </message>
</context>
<context>
    <name>pando_pandouil</name>
    <message>
        <source>Text Style</source>
        <translation>文本样式</translation>
    </message>
</context>
</TS>
