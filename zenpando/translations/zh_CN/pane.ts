<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>KxSmartBeautifyCustomPane</name>
    <message>
        <source>waiting widget loading...</source>
        <translation>正在加载…</translation>
    </message>
</context>
<context>
    <name>KxSmartBeautifyErrorPane</name>
    <message>
        <source>Can't access the network, please check the network connection.</source>
        <translation>无法访问网络，请检查网络连接。</translation>
    </message>
    <message>
        <source>retry</source>
        <translation>重试</translation>
    </message>
</context>
<context>
    <name>KxSmartBeautifyPane</name>
    <message>
        <source>Typesetting for you...</source>
        <translation>正在为您排版…</translation>
    </message>
</context>
</TS>
