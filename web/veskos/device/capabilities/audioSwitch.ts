import type { InterfaceType } from '../../foundation/enums/interface';
import type { ScreenType } from '../../foundation/enums/screen';
import type { SubcardRecord } from '../../foundation/types/device';
import type { Description } from '../utils/xml/readers';

interface OfScreen {
  xmlType: 'screen';
  type: ScreenType;
}

interface OfInterface {
  xmlType: 'interface';
  type: InterfaceType;
  slotId: number;
  deviceBaseInfo: { subcards: readonly Pick<SubcardRecord, 'slotId' | 'modelId'>[] } | undefined;
}

type AudioQuestion = { consume: Description } & (OfScreen | OfInterface);

/** Tells whether the sound of a screen or an interface can be switched, and which audio channel is set at first. */
export function getAudioSwitchSupport(question: AudioQuestion) {
  const audio = findAudio(question);
  if (!audio?.supports()) return { isSupport: false, audioChannelDefVal: 0 };
  return { isSupport: true, audioChannelDefVal: audio.number('Value') ?? 0 };
}

function findAudio(question: AudioQuestion) {
  const { consume } = question;
  if (question.xmlType === 'screen') return consume?.screen(question.type)?.child('Features.Audio');
  const card = question.deviceBaseInfo?.subcards.find(({ slotId }) => slotId === question.slotId);
  return card && consume?.subcard(card.modelId)?.connectorType(question.type)?.child('Audio');
}
