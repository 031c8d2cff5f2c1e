global using Dravon.Tests;
global using Dravon.Util;
