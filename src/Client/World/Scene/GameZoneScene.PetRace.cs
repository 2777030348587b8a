namespace Vandor.Client;

// Packets about the pet race. A refused bet closes the popup that asked for it, since its data is outdated.
public sealed partial class GameZoneScene
{
    /// <summary>Announces the next race at fixed times, in the same way as a notice from the server.</summary>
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
