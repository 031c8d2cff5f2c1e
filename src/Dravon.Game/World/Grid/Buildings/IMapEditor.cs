namespace Dravon;

/// <summary>A part of an island that wants to know when the island is shown in the front end.</summary>
public interface IMapEditor
{
    void OnMapEditorCreate();

    void OnMapEditorEnable();
}
