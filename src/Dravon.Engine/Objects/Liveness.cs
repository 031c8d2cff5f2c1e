namespace Dravon.Engine;

/// <summary>Lets <c>?.</c> and <c>??</c> see that an object is destroyed.</summary>
public static class Liveness
{
    extension<T>(T? reference) where T : class
    {
        /// <summary>The reference itself, or null if it names a destroyed engine object.</summary>
        public T? Alive => (object?)reference is EngineObject { Gone: true } ? null : reference;
    }
}
