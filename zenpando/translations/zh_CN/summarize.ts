<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>zenpando_translate</name>
    <message>
        <source>Summarize: a new slide with what the figures show</source>
        <translation>总结：新建一页，说明数据的要点</translation>
    </message>
</context>
<context>
    <name>KxPandoSmartSummarizeCommand</name>
    <message>
        <source>Unable to analyze this data</source>
        <translation>无法分析该数据</translation>
    </message>
    <message>
        <source>Queue is busy</source>
        <translation>排队人数较多，请稍后再试</translation>
    </message>
    <message>
        <source>Server is busy</source>
        <translation>服务器繁忙，请稍后再试</translation>
    </message>
    <message>
        <source>AI analyse failed</source>
        <translation>智能分析失败</translation>
    </message>
    <message>
        <source>Acquiring resource failed</source>
        <translation>获取资源失败</translation>
    </message>
    <message>
        <source>Generating slide failed</source>
        <translation>生成幻灯片失败</translation>
    </message>
    <message>
        <source>Slide generate success, please check the result</source>
        <translation>已生成幻灯片，请查看效果</translation>
    </message>
    <message>
        <source>AI analysing</source>
        <translation>正在分析数据</translation>
    </message>
    <message>
        <source>Generating slide</source>
        <translation>正在生成幻灯片</translation>
    </message>
</context>
<context>
    <name>KxPandoCopilotToastWidget</name>
    <message>
        <source>Privacy</source>
        <translation>隐私</translation>
    </message>
    <message>
        <source>Stop</source>
        <translation>停止</translation>
    </message>
    <message>
        <source>Retry</source>
        <translation>重试</translation>
    </message>
</context>
<context>
    <name>KxPandoCopilotToastWidgetV2</name>
    <message>
        <source>Retry</source>
        <translation>重试</translation>
    </message>
</context>
<context>
    <name>KxPandoCopilotToastLoadingPage</name>
    <message>
        <source>Privacy</source>
        <translation>隐私</translation>
    </message>
    <message>
        <source>Stop</source>
        <translation>停止</translation>
    </message>
</context>
<context>
    <name>pando_pandouil</name>
    <message>
        <source>Summarize</source>
        <translation>智能总结</translation>
    </message>
</context>
</TS>
