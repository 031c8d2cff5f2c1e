global using Dravon.Engine;
global using Dravon.Util;
