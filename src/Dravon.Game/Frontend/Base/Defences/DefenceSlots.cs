namespace Dravon;

/// <summary>A building's five slots while a dialog edits them: the guns in their order, and a mech last.</summary>
public sealed class DefenceSlots
{
    public const int MaxAttributeSlots = 5, MechSlot = MaxAttributeSlots - 1;

    readonly string[] attributeSlotDataInitial, attributeSlotDataCurrent;
    readonly int[] attributeSlotAmmo;

    public DefenceSlots(MetaCard? card)
    {
        int[] order = [.. Enumerable.Range(0, MaxAttributeSlots).OrderBy(slot => IsMech(GetCardSlotAttribute(slot, card)))];
        attributeSlotDataInitial = Array.ConvertAll(order, slot => GetCardSlotAttribute(slot, card));
        attributeSlotDataCurrent = [.. attributeSlotDataInitial];
        attributeSlotAmmo = Array.ConvertAll(order, slot => GetCardSlotAmmo(slot, card));
    }

    /// <summary>As edited.</summary>
    public IReadOnlyList<string> Current => attributeSlotDataCurrent;

    public static bool IsMech(string attribute) => attribute.Contains("HQMech");

    /// <summary>Whether the card has changed since they were read from it.</summary>
    public bool AreThoseOf(MetaCard card) => new DefenceSlots(card) is var now
        && attributeSlotDataInitial.SequenceEqual(now.attributeSlotDataInitial)
        && attributeSlotAmmo.SequenceEqual(now.attributeSlotAmmo);

    public bool AttributeSlotsChanged() => !attributeSlotDataInitial.SequenceEqual(attributeSlotDataCurrent);

    /// <summary>A mech takes the place of any other mech, in whichever slot.</summary>
    public void AssignAttributeToSlot(int slot, string attribute)
    {
        if (IsMech(attribute) && Array.FindIndex(attributeSlotDataCurrent, IsMech) is >= 0 and var other)
            attributeSlotDataCurrent[other] = AttributeCardDefinition.EmptySlot;
        attributeSlotDataCurrent[slot] = attribute;
    }

    public string InProfile(int slot) => attributeSlotDataInitial[slot];

    public bool AssignedToProfile(int slot, string attribute) => InProfile(slot) == attribute;

    /// <summary>In percent.</summary>
    public int Ammo(int slot) => attributeSlotAmmo[slot];

    public bool HasAmmo(int slot) => Ammo(slot) > 0;

    public bool HasFullAmmo(int slot) => Ammo(slot) >= BuildingAmmo.Full;

    static string GetCardSlotAttribute(int slot, MetaCard? card) =>
        card?.AssignedFIDs?.ElementAtOrDefault(slot) ?? AttributeCardDefinition.EmptySlot;

    static int GetCardSlotAmmo(int slot, MetaCard? card) =>
        slot < card?.AssignedFIDs?.Length ? card.AssignedAmmos?.ElementAtOrDefault(slot) ?? 0 : 0;
}
