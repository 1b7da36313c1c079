<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>KxBeautifyToastWidget</name>
    <message>
        <source>beautify working, please wait a while...</source>
        <translation>正在美化，请稍候…</translation>
    </message>
    <message>
        <source>beautify working, replace slide...</source>
        <translation>正在美化，即将替换幻灯片…</translation>
    </message>
    <message>
        <source>finished, click to apply</source>
        <translation>美化完成，点击应用</translation>
    </message>
    <message>
        <source>finished, click to replace</source>
        <translation>美化完成，点击替换</translation>
    </message>
    <message>
        <source>load fail, please retry.</source>
        <translation>加载失败，请重试。</translation>
    </message>
    <message>
        <source>no beautify result.</source>
        <translation>没有美化结果。</translation>
    </message>
    <message>
        <source>cancel</source>
        <translation>取消</translation>
    </message>
    <message>
        <source>stop with esc</source>
        <translation>按 Esc 停止</translation>
    </message>
    <message>
        <source>previous slide</source>
        <translation>上一张幻灯片</translation>
    </message>
    <message>
        <source>next slide</source>
        <translation>下一张幻灯片</translation>
    </message>
    <message>
        <source>retry</source>
        <translation>重试</translation>
    </message>
    <message>
        <source>change</source>
        <translation>换一个</translation>
    </message>
    <message>
        <source>apply</source>
        <translation>应用</translation>
    </message>
</context>
<context>
    <name>KxBeautifyApplyButton</name>
    <message>
        <source>apply</source>
        <translation>应用</translation>
    </message>
</context>
<context>
    <name>KxBeautifyProgressWidget</name>
    <message>
        <source>download</source>
        <translation>正在下载</translation>
    </message>
    <message>
        <source>page %1/sum %2 page</source>
        <translation>第 %1 页/共 %2 页</translation>
    </message>
    <message>
        <source>download fail %1 page</source>
        <translation>%1 页下载失败</translation>
    </message>
    <message>
        <source>retry</source>
        <translation>重试</translation>
    </message>
</context>
</TS>
