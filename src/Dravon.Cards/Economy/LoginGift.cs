namespace Dravon.Cards;

/// <summary>One daily gift of the inbox, and the key of the text that announces it.</summary>
public sealed class LoginGift
{
    public string[] Reward = [];

    [RefersTo(NameKind.TextKey)]
    public string PushMsg = "";
}
