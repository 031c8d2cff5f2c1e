/*
 * MetaCard.CanUpgrade returns the first obstacle it meets as one of these values, or None when
 * nothing stands in the way.
 */
namespace Dravon.Cards;

/// <summary>Why something cannot be built or upgraded.</summary>
public enum ResourceErrorType
{
    None,
    NullReference,
    AtMaximumLevel,
    UnderConstruction,
    InsufficientFunds,
    InsufficientExperience,
    InsufficientHeroLevel,
    InsufficientMission,
    MissingDependency,
    InsufficientBuilders,
    MaximumQuantityReached,
    SubContentUnderConstruction,
}
