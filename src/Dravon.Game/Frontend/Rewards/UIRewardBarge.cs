namespace Dravon;

/// <summary>A barge that brings loot to the harbour.</summary>
public partial class UIRewardBarge : UISelectable
{
    public enum Mode { None, SailIn }

    public Mode GetMode() => Mode.None;
}
