<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>KxBeautifySinglePaneTopWidgetCommand</name>
    <message>
        <source>feedback question</source>
        <translation>反馈问题</translation>
    </message>
</context>
<context>
    <name>KxBeautifySingleTpJsapi</name>
    <message>
        <source>table</source>
        <translation>表格</translation>
    </message>
    <message>
        <source>chart</source>
        <translation>图表</translation>
    </message>
    <message>
        <source>diagram</source>
        <translation>图示</translation>
    </message>
    <message>
        <source>picture</source>
        <translation>图片</translation>
    </message>
    <message>
        <source>icon</source>
        <translation>图标</translation>
    </message>
</context>
<context>
    <name>KxBeautifySingleApplyCtrl</name>
    <message>
        <source>beautify working, please wait a while...</source>
        <translation>正在美化，请稍候…</translation>
    </message>
</context>
<context>
    <name>pando_pandouil</name>
    <message>
        <source>Design Ideas</source>
        <translation>设计灵感</translation>
    </message>
    <message>
        <source>Assistant</source>
        <translation>美化助手</translation>
    </message>
    <message>
        <source>Beautify Slide</source>
        <translation>单页美化</translation>
    </message>
    <message>
        <source>Quick Design</source>
        <translation>快速设计</translation>
    </message>
</context>
</TS>
