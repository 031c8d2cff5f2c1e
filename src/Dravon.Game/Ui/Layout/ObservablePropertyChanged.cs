namespace QOR;

/// <summary>Makes a subscriber for the class of an element at hand.</summary>
public static class ObservablePropertyChanged
{
    /// <param name="source">Only its class counts: the subscriber hears of every element of that class.</param>
    public static PropertyChangedSubscriber<TSource> OnChanged<TSource>(this TSource source, string property)
        where TSource : UIElement => new(property);
}
