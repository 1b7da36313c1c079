<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<!-- Names of layouts are the same in every language: files are known by them. -->
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>pando_pandocore</name>
    <message>
        <source>Title Slide</source>
        <translation>标题幻灯片</translation>
    </message>
    <message>
        <source>Title and Content</source>
        <translation>标题和内容</translation>
    </message>
    <message>
        <source>Section Header</source>
        <translation>节标题</translation>
    </message>
    <message>
        <source>Two Content</source>
        <translation>两栏内容</translation>
    </message>
    <message>
        <source>Comparison</source>
        <translation>比较</translation>
    </message>
    <message>
        <source>Title Only</source>
        <translation>仅标题</translation>
    </message>
    <message>
        <source>Blank</source>
        <translation>空白</translation>
    </message>
    <message>
        <source>Picture with Caption</source>
        <translation>图片与标题</translation>
    </message>
    <message>
        <source>Vertical Title and Text</source>
        <translation>竖排标题与文本</translation>
    </message>
    <message>
        <source>Content</source>
        <translation>内容</translation>
    </message>
    <message>
        <source>Content Only</source>
        <translation>内容</translation>
    </message>
    <message>
        <source>End Slide</source>
        <translation>末尾幻灯片</translation>
    </message>
</context>
</TS>
