namespace Dravon;

/// <summary>The environments in which a game server may run.</summary>
public enum MetaServers
{
    None,
    GAELocalTesting,
    GAEInternalDevelopment,
    GAEExternalDemo,
    GAEExternalQA,
    GAEExternalProduction,
    GAEExternalStaging,
}
