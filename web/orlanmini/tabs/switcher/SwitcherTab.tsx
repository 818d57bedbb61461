import { Spin } from 'antd';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { isBoundElsewhere, loadBinding } from '../../link/deskBindings';
import { useFormatMessage } from '../../messages/lookup';
import { useMiniPageStore } from '../../stores/miniPageStore';
import type { DeskTabProps } from '../deskTab';
import { ComputerBinding } from './ComputerBinding';
import { SwitcherBinding } from './SwitcherBinding';
import '../deskSections.css';

/** The tab that binds the small desk to this computer and to a switcher. */
export function SwitcherTab({ desk, obstacle }: DeskTabProps) {
  const formatMessage = useFormatMessage();
  const binding = useMiniPageStore(({ bindings }) => bindings[desk.sn]);
  // Without the console nobody knows which computer this is.
  const isConsoleThere = useMiniPageStore((state) => state.console === 'there');
  const barred = obstacle ?? (isConsoleThere ? undefined : 'mini-page-console-silent');

  if (binding === undefined) {
    return obstacle ? (
      formatMessage({ id: obstacle })
    ) : (
      <Spin description={formatMessage({ id: 'mini-binding-reading' })} />
    );
  }
  if (binding === 'unreadable') {
    return (
      <p>
        {formatMessage({ id: 'mini-binding-unreadable' })}{' '}
        <KitButton disabled={Boolean(obstacle)} onClick={() => void loadBinding(desk)}>
          {formatMessage({ id: 'mini-page-try-again' })}
        </KitButton>
      </p>
    );
  }
  return (
    <div className="desk-sections">
      <ComputerBinding desk={desk} binding={binding} obstacle={barred} />
      {/* The switcher of another computer's desk cannot be changed, since its keys may work a running show. */}
      <SwitcherBinding
        desk={desk}
        binding={binding}
        obstacle={barred ?? (isBoundElsewhere(binding) ? 'mini-binding-first' : undefined)}
      />
    </div>
  );
}
