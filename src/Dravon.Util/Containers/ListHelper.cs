namespace QOR;

/// <summary>Removal from lists whose order does not count.</summary>
public static class ListHelper
{
    /// <summary>Fills the gap with the last element, so that nothing else has to move.</summary>
    public static void RemoveReplaceLast<T>(List<T> itemList, T item)
    {
        var index = itemList.IndexOf(item);
        if (index < 0)
            return;

        itemList[index] = itemList[^1];
        itemList.RemoveAt(itemList.Count - 1);
    }
}
