global using System.Numerics;
global using Dravon.Cards;
global using Dravon.Engine;
global using Dravon.Tests;
global using Dravon.Util;
global using MenuModes = Dravon.MenuController.MenuModes;
global using Steps = System.Collections.Generic.IEnumerator<Dravon.Engine.Wait?>;
