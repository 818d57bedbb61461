import { NavLink } from 'react-router';
import { KitIcon, type KitIconName } from '../../../../kit/controls/iconFont';
import { useFillsDisplay } from '../../../../kit/controls/titleBar';
import type { MessageId } from '../../../foundation/messages/lookup';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useProductionText } from '../runner/productionText';
import { operatorAtom } from './operator';
import { listPages } from './productionPages';
import { SettingsEntries } from './SettingsEntries';

/** The pages of the tool, its settings and its window. */
export function ProductionHeader() {
  const format = useProductionText();
  const operator = useAtomValue(operatorAtom);
  return (
    <header className="production-header">
      <h1>Production Tool</h1>
      <nav>
        {operator &&
          listPages().map(({ route, titleId }) => (
            <NavLink key={route} to={`/${route}`}>
              {format({ id: titleId })}
            </NavLink>
          ))}
      </nav>
      {operator && <SettingsEntries />}
      {operator && (
        <button type="button" data-command="sign-out" onClick={() => operatorAtom.set(undefined)}>
          <span className="operator">{operator.employeeId}</span>&nbsp;{format({ id: 'production-login-exit' })}
        </button>
      )}
      <WindowControls />
    </header>
  );
}

/** A page in an ordinary browser has no window of its own. */
function WindowControls() {
  const format = useProductionText();
  const isMaximized = useFillsDisplay();
  const bridge = window.desktopBridge;
  if (!bridge) return null;
  const draw = (id: MessageId, icon: KitIconName, onClick: () => unknown) => (
    <button type="button" aria-label={format({ id })} title={format({ id })} onClick={() => void onClick()}>
      <KitIcon type={icon} />
    </button>
  );
  return (
    <>
      {draw('production.layout.minimize', 'icon-subtract-line', () => bridge.winMin())}
      {!isMaximized && draw('production.layout.maximize', 'frame-maximize', () => bridge.winMax())}
      {draw('production.layout.close', 'icon-close-line', () => bridge.winClose())}
    </>
  );
}
