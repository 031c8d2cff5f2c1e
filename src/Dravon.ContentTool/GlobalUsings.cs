global using System.Numerics;
global using Dravon.Cards;
global using Dravon.Engine;
global using Dravon.Util;
global using QOR;
global using Math = System.Math;
global using Steps = System.Collections.Generic.IEnumerator<Dravon.Engine.Wait?>;
