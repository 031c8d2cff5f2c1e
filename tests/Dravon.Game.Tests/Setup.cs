/*
 * Registers the game's types and then this assembly's, before any test runs.
 */
using System.Runtime.CompilerServices;

namespace Dravon.Game.Tests;

static class Setup
{
    [ModuleInitializer]
    internal static void RegisterTypes()
    {
        GameTypes.Register();
        TypeTable.Add(typeof(Setup).Assembly);
    }
}
