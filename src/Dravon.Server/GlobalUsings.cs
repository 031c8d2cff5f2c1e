global using Dravon.Cards;
global using Dravon.Util;
global using QOR;
global using Math = System.Math;
