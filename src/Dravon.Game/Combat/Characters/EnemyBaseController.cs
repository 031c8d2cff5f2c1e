namespace Dravon;

/// <summary>A character that fights, on either side.</summary>
public partial class EnemyBaseController : CharController
{
    /// <summary>The card of a squad member; null for an enemy.</summary>
    [Runtime] public MetaCard? MetaCard;

    /// <summary>What is added to the damage string of its body.</summary>
    [Runtime] public string DamageReceiveString = "";
}
