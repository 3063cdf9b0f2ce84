#pragma once

class PBase;

// What a pool can give, in groups, with marks on what she owns and on what is rated up. Any scene may open it.
void openLotteryCollection(int pool, PBase* scene);
