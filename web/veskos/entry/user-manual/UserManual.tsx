import manual from 'virtual:user-manual';
import { pageLanguageAtom } from '../../foundation/stores/pageLanguageAtom';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import './userManual.css';

/** The user manual in the language of the console. The build makes it from the texts in `docs/`. */
export function UserManual() {
  const language = useAtomValue(pageLanguageAtom) ?? '';
  return <article className="user-manual" dangerouslySetInnerHTML={{ __html: manual[language] ?? manual['en-US'] }} />;
}
