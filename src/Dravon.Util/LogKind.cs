/*
 * Sorts log lines for listeners; repeats must match in kind too.
 */
namespace Dravon.Util;

public enum LogKind
{
    Info,
    Warning,
    Error,
    Exception,
}
