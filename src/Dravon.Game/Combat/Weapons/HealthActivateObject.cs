namespace Dravon;

/// <summary>Shows the stages of damage as its owner's health falls: smoke, then flames.</summary>
public sealed class HealthActivateObject : Script
{
    /// <summary>The group of entries that is in use.</summary>
    public float ActivationIndex;

    public List<HealthActivatedObject> ObjectList = [];

    Health? aiHealthComponent;
    float previousHealth = -1;
    float maximumHealth = -1;

    protected override void OnStep()
    {
        if (aiHealthComponent != null && aiHealthComponent.Value != previousHealth)
            ProcessHealthActivatedObjects();
    }

    public bool HealthOK() => aiHealthComponent != null;

    public void AttachHealthComponent(Health health)
    {
        aiHealthComponent = health;
        Initialise();
    }

    /// <summary>Takes up the health's maximum: call it again when that changes.</summary>
    public void Initialise()
    {
        maximumHealth = aiHealthComponent.Alive?.MaxHealth ?? maximumHealth;
        ProcessHealthActivatedObjects();
    }

    /// <summary>Exactly at its threshold an entry stays as it is.</summary>
    public void ProcessHealthActivatedObjects()
    {
        if (aiHealthComponent == null)
            return;

        var health = previousHealth = aiHealthComponent.Value;
        foreach (var entry in ObjectList)
        {
            var threshold = entry.BelowActivate * maximumHealth;
            var inUse = entry.Index == HealthActivatedObject.EveryGroup || entry.Index == ActivationIndex;
            if (!inUse || (entry.Activated && health > threshold))
                entry.SwitchOff();
            else if (!entry.Activated && health < threshold)
                entry.SwitchOn(Host);
        }
    }
}
