namespace Vandor.Client;

// The pet race. A refusal closes whatever asked for a stake: what it showed is old.
public sealed partial class GameZoneScene
{
    /// <summary>What the clock says of the next race reads like the server's own news.</summary>
    void TellNextRace()
    {
        if (Globals.isEnteredZone && ConstPetRace._RaceInfoHolder.NoticeRemainTime() is { } news)
            Handle(MessageType.packet_world_notify, news);
    }

    void RecvNtf_PetRaceInfo(PACKET_NTF_PET_RACE_INFO packet) => ConstPetRace.UpdatePetRaceInfo(packet);

    void RecvAck_PetRaceBetting_Info(PACKET_ACK_PET_RACE_INFO packet)
    {
        if (Refused(packet.result))
            Screen.CloseRace();
        else
            ConstPetRace.UpdatePetBettingInfo(packet);
    }

    void RecvAck_PetRaceBetting(PACKET_ACK_PET_RACE_BETTING packet)
    {
        if (Refused(packet.result))
            Screen.CloseRace();
        else
            ConstPetRace.UpdatePetBettingInfo(packet);
    }
}
