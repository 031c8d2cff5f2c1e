global using System.Numerics;
global using Dravon.Util;
global using Steps = System.Collections.Generic.IEnumerator<Dravon.Engine.Wait?>;
