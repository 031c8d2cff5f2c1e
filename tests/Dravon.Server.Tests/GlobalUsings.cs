global using Dravon.Cards;
global using Dravon.Tests;
global using Dravon.Util;
