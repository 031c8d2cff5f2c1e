global using Dravon.Tests;
global using Dravon.Util;
global using QOR;
global using Math = System.Math;
