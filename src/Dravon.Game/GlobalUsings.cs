global using System.Numerics;
global using Dravon;
global using Dravon.Cards;
global using Dravon.Engine;
global using Dravon.Util;
global using Steps = System.Collections.Generic.IEnumerator<Dravon.Engine.Wait?>;
global using QOR;
global using Math = System.Math;
