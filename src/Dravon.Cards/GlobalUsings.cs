global using Dravon.Util;
