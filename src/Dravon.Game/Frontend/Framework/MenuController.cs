namespace Dravon;

/// <summary>Runs the screens of the front end.</summary>
public sealed partial class MenuController : ResourceController<MenuController>;
