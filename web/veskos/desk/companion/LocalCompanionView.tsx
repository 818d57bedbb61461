import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { EmbeddedPage } from './EmbeddedPage';

/** The page of the companion on this computer, where the operator sets it up. */
export function LocalCompanionView() {
  return <EmbeddedPage host="127.0.0.1" timestamp="" title={useFormatMessage()({ id: 'companion-console' })} />;
}
