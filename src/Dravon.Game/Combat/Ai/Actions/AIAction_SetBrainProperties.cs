namespace Dravon;

/// <summary>Carries what an AI string says about the character itself, and applies it once.</summary>
public sealed class AIAction_SetBrainProperties : AIAction
{
    public string Loyalty = "None";
    public string AnimSet = "";
    public bool HealthHUD;

    /// <summary>Its size in the front end; 0 or less for the card's.</summary>
    public float Scalefe = -1;

    /// <summary>A damage string with "." for each blank.</summary>
    public string DamageModifier = "";

    public string EnemyType = "";

    public override string ActionName => "AIAction_SetBrainProperties - SHOULD BE REMOVED AFTER PROCESSING";

    public override string ActionTokenName => "brain";

    public override void InitialiseAction()
    {
        RemoveMeFromBrain = true;
        OwnerBrain.EnemyLoyalty = Read(Loyalty, otherwise: OwnerBrain.EnemyLoyalty);
        OwnerBrain.SetAnimController(AnimSet);
        OwnerBrain.AnimSetString = AnimSet;
        if (HealthHUD)
            OwnerBrain.OwnerChar.Alive?.RequiresHealthHUD = true;
        OwnerBrain.ProcessDamageModifier(DamageModifier);
        if (EnemyType.Length > 0)
            OwnerBrain.SetEnemyType(Read(EnemyType, otherwise: OwnerBrain.Type));
    }

    public override void LateInit()
    {
        if (Scalefe > 0 && MenuController.Instance != null)
            OwnerBrain.SetScale(Scalefe);
        else if (OwnerBrain.EnemyCard is { Scale: > 0 } card)
            OwnerBrain.SetScale(card.Scale);
    }

    T Read<T>(string name, T otherwise) where T : struct, Enum
    {
        if (Enum.TryParse(name, ignoreCase: true, out T value) && Enum.IsDefined(value))
            return value;

        Log.Error($"AI action brain of {OwnerBrain.Name}: \"{name}\" is no {typeof(T).Name}, it stays {otherwise}");
        return otherwise;
    }
}
