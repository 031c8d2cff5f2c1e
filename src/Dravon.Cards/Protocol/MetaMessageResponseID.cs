/*
 * Tells reply lines apart by the value in CardMessageResponse.CID. The members take their numbers
 * from their order, 0 to 25, so the FREE entries keep the later ones in place; removing one would
 * shift every number after it.
 */
namespace Dravon.Cards;

/// <summary>The kinds of reply lines, as their member "CID" names them.</summary>
public enum MetaMessageResponseID
{
    ResponseFinished,
    ResponseTime,
    Response_FREE5,
    Response_FREE2,
    ResponseError,
    ResponseProfile,
    ResponseGeneric,
    ResponseCard,
    ResponseRemoveCard,
    ResponseMessages,
    ResponseCartelOverview,
    ResponseCartel,
    ResponseCartelMembers,
    ResponseCards,
    ResponseChatMessage,
    Response_FREE3,
    ResponseTroops,
    ResponseChest,
    ResponseRemoveChest,
    ResponseOpen,
    ResponseTimeSync,
    ResponseVeryRawRewards,
    ResponseRawRewards,
    ResponseBattleLog,
    ResponseMetaMissionStats,
    ResponseCommand,
}
