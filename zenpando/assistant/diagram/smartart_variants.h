// Where the content of a chat's diagram comes from: one text, several, or what the chat itself has written.
#pragma once

#include "zenpando/assistant/diagram/aitexttosmartartfunc.h"

class AISmallModelSingleTextToSmartArtFunc : public AITextToSmartArtFunc
{
    Q_OBJECT

public:
    using AITextToSmartArtFunc::AITextToSmartArtFunc;

private:
    void execTextToSmartArt() override;
};

class AISmallModelMultipleTextToSmartArtFunc : public AITextToSmartArtFunc
{
    Q_OBJECT

public:
    using AITextToSmartArtFunc::AITextToSmartArtFunc;

private:
    void execTextToSmartArt() override;
};

class AILLMTextToSmartArtFunc : public AITextToSmartArtFunc
{
    Q_OBJECT

public:
    using AITextToSmartArtFunc::AITextToSmartArtFunc;

private:
    void execTextToSmartArt() override;
};
