global using Dravon.Cards;
global using Dravon.Util;
