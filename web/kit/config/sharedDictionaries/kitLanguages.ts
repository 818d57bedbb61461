import { KIT_MESSAGES_EN, KIT_MESSAGES_ZH } from '../../locale/kitMessages';
import { register } from './languages';

/** The kit's words. They exist in two languages; the others get the one that their readers are likelier to know. */
export const KIT_LANGUAGES = register(KIT_MESSAGES_EN, KIT_MESSAGES_ZH, KIT_MESSAGES_ZH, KIT_MESSAGES_EN);
