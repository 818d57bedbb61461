import { AppWindow } from 'lucide-react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { toast } from '../../../../kit/toast/toast';
import { formatMessage } from '../../../foundation/messages/lookup';
import { pageLanguageAtom } from '../../../foundation/stores/pageLanguageAtom';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';

/** Opens the maker's other tool for LED screens, or says that this machine does not have it. */
export function JorvikLiteButton({ isPrimary = false }: { isPrimary?: boolean }) {
  async function open(): Promise<void> {
    const language = pageLanguageAtom.get() ?? 'en';
    const answer = await window.desktopBridge
      ?.executeJorvikLiteProgram(language)
      .catch((error: unknown) => ({ error }));
    if (!window.desktopBridge || answer) toast.warning(formatMessage({ id: 'wall-lite-missing' }));
  }
  return (
    <KitButton
      size="small"
      type={isPrimary ? 'primary' : 'default'}
      icon={<AppWindow size={14} aria-hidden />}
      onClick={(event) => {
        event.stopPropagation();
        void open();
      }}
    >
      Jorvik lite
    </KitButton>
  );
}

interface SendTopologyButtonProps {
  onSend(): void;
  /** Why nothing can be sent now. */
  obstacle: string | undefined;
  isPrimary?: boolean;
}

export function SendTopologyButton({ onSend, obstacle, isPrimary = false }: SendTopologyButtonProps) {
  const message = useFormatMessage();
  return (
    <KitButton
      size="small"
      type={isPrimary ? 'primary' : 'default'}
      data-command="send-topology"
      disabled={Boolean(obstacle)}
      title={obstacle ?? (isPrimary ? undefined : message({ id: 'wall-nothing-unsent' }))}
      onClick={(event) => {
        event.stopPropagation();
        onSend();
      }}
    >
      {message({ id: 'screen-topo-send-text' })}
    </KitButton>
  );
}
