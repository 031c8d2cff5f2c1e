namespace Dravon;

/// <summary>What the kinds of font style have in common.</summary>
public abstract class UIStyle : DataAsset;
