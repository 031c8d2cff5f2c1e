namespace Dravon;

// A page can offer the reward of a quest, which the tap that turns it collects.
public partial class TutorialDialog
{
    const float EffectLift = 20;

    UIGrid uiGridReward = null!;
    UITextBlock uiTextBlockReward = null!;
    UIImage uiImageReward = null!;
    SceneObject? collectEffectRoot;

    /// <summary>The quest whose reward the page offers.</summary>
    string? rewardID;

    public Steps CollectQuestRewardAsyncI(string reward)
    {
        var reply = new ServerWait();
        yield return Wait.For(UIQuestPanel.RequestReward(reward, reply));
        if (reply.Failed)
            yield break;

        var cards = new RewardCardHelper().GatherRewards(Commodities.Medals);
        if (cards is [var goods] && (goods.FID == Commodities.XP || UIQuestPanel.NeedNoReveal(goods)))
            PlayCollect(goods);
        else if (cards.Count > 0)
            ModalCardRewardDialog.InvokeAsync_Generic(cards, onComplete: null);
    }

    void BindReward()
    {
        uiGridReward = Host.Need<UIGrid>("Grid: Commodity");
        uiTextBlockReward = Host.Need<UITextBlock>("TextBlock: Commodity");
        uiImageReward = Host.Need<UIImage>("Image: Commodity");
        collectEffectRoot = Transform.Parent.Alive?.Host.Below("CollectEffectRoot");
    }

    /// <summary>Shows the page's reward, if it has one that is not collected yet.</summary>
    /// <returns>The page without its tokens.</returns>
    string ExtractReward(string page)
    {
        rewardID = ConversationText.ExtractToken(ref page, "<REWARD:") ?? rewardID;
        var colour = ConversationText.ExtractToken(ref page, "<SKINCOL:");
        rewardID = string.IsNullOrEmpty(rewardID) ? colour : rewardID;
        if (rewardID != null && QuestManager.Instance.QuestCollected(rewardID))
            rewardID = null;

        var first = rewardID == null ? null : QuestManager.Instance.GetReward(rewardID)?.FirstOrDefault();
        uiGridReward.SetShown(!string.IsNullOrEmpty(first));
        if (Pairs.TryParse(first, out var goods, out var amount))
            (uiImageReward.AtlasSprite, uiTextBlockReward.Text) = (goods, $"{amount}");
        return page;
    }

    void CollectOfferedReward()
    {
        if (rewardID is not { } quest)
            return;

        rewardID = null;
        StartRoutine(CollectQuestRewardAsyncI(quest));
    }

    void PlayCollect(MetaCard goods)
    {
        if (collectEffectRoot == null)
            return;

        collectEffectRoot.Transform.Position = uiImageReward.Transform.Position - new Vector3(0, 0, EffectLift);
        MenuMode_Helpers.PlayEffectCollect(
            goods.Value, goods.FID, collectEffectRoot, simple: true, effect: null, Layers.User_QORUI);
        collectEffectRoot.SetLayer((int)Layers.User_UIBluescreen, below: true);
    }
}
