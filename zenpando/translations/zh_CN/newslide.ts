<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>Inserting slide, Please wait.</source>
        <translation>正在插入幻灯片，请稍候。</translation>
    </message>
    <message>
        <source>New slides from templates, in the look of your deck</source>
        <translation>从模板新建幻灯片，自动采用本文稿的外观</translation>
    </message>
</context>
<context>
    <name>KxNewSlideApplyCtrl</name>
    <message>
        <source>new single slide</source>
        <translation>新建幻灯片</translation>
    </message>
    <message>
        <source>insert fail %1 page</source>
        <translation>%1 张幻灯片未能插入</translation>
    </message>
</context>
</TS>
