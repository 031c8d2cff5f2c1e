namespace QOR;

/// <summary>Calls back whenever any UI element of one class changes one named property.</summary>
public sealed class PropertyChangedSubscriber<TSource> : IDisposable
    where TSource : UIElement
{
    readonly string propertyValidation;
    readonly Action<object> func;
    Action<TSource>? onChange;

    public PropertyChangedSubscriber(string property)
    {
        propertyValidation = property;
        func = OnPropertyChanged;
        UIElement.PropertyChanged.Add(property, func);
    }

    public IDisposable Do(Action<TSource> onChanged)
    {
        onChange = onChanged;
        return this;
    }

    public void DoOnce(Action<TSource> onChanged) => onChange = source =>
    {
        onChanged(source);
        Dispose();
    };

    public bool IsPropertyValid(string propertyName) => propertyName == propertyValidation;

    public void Dispose() => UIElement.PropertyChanged.Remove(propertyValidation, func);

    void OnPropertyChanged(object sender)
    {
        var source = sender as TSource;
        if (source != null)
            onChange?.Invoke(source);
    }
}
