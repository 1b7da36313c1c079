<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>KxFullTextUploadFileWidget</name>
    <message>
        <source>please edit the content of the document initially and then come to beautify it</source>
        <translation>请先编辑文档内容，再来美化。</translation>
    </message>
    <message>
        <source>smart font support custom fonts</source>
        <translation>“字体”支持自定义字体。</translation>
    </message>
    <message>
        <source>preview beautify, click on a single page to see more beautification options for that page</source>
        <translation>在预览中点击单页，可查看该页的更多美化方案。</translation>
    </message>
    <message>
        <source>click in the upper right corner of a resource to bookmark in smart skin</source>
        <translation>在“皮肤”中点击右上角的星标即可收藏。</translation>
    </message>
    <message>
        <source>classification can help you filter scenarios in smart skin</source>
        <translation>“皮肤”上方的分类可帮您筛选场景。</translation>
    </message>
    <message>
        <source>preview skin, you can insert a template page in the template details</source>
        <translation>在皮肤的“页面”中可以插入模板页。</translation>
    </message>
    <message>
        <source>if you are not satisfied with some pages, you can click the page to view more plans</source>
        <translation>对某页不满意？点击该页查看更多方案。</translation>
    </message>
    <message>
        <source>click the entrance in the lower left corner of the interface to give us feedback</source>
        <translation>点击界面左下角的入口向我们反馈。</translation>
    </message>
    <message>
        <source>network error</source>
        <translation>文档上传失败。请检查网络连接，然后重试。</translation>
    </message>
    <message>
        <source>retry</source>
        <translation>重试</translation>
    </message>
</context>
<context>
    <name>KxFulltextBeautifyWebView</name>
    <message>
        <source>Beautify document</source>
        <translation>全文美化</translation>
    </message>
</context>
<context>
    <name>KxUserFeedBackDialog</name>
    <message>
        <source>beautify finished</source>
        <translation>美化完成</translation>
    </message>
    <message>
        <source>small survey</source>
        <translation>小调查</translation>
    </message>
    <message>
        <source>are you satisfied with fulltext beautify</source>
        <translation>您对全文美化的效果满意吗？</translation>
    </message>
    <message>
        <source>are you satisfied with fulltext beautify just now</source>
        <translation>您对刚才的全文美化满意吗？</translation>
    </message>
    <message>
        <source>dissatisfaction</source>
        <translation>不满意</translation>
    </message>
    <message>
        <source>satisfaction</source>
        <translation>满意</translation>
    </message>
    <message>
        <source>feedback</source>
        <translation>写反馈</translation>
    </message>
    <message>
        <source>ok</source>
        <translation>提交</translation>
    </message>
    <message>
        <source>thank you feedback</source>
        <translation>感谢您的反馈！</translation>
    </message>
    <message>
        <source>click here to write</source>
        <translation>请在此输入您的意见</translation>
    </message>
    <message>
        <source>phone</source>
        <translation>联系方式（选填）</translation>
    </message>
    <message>
        <source>upload documents and log files to improve product functions and provide you with better services</source>
        <translation>同意上传文档和日志，以便改进功能、为您提供更好的服务。</translation>
    </message>
</context>
<context>
    <name>zenpando_translate</name>
    <message>
        <source>full beautify</source>
        <comment>ZenPando_FullBeautify</comment>
        <translation>全文美化</translation>
    </message>
</context>
</TS>
