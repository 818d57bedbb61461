import { NavLink, useLocation, useNavigate } from 'react-router';
import { KitIcon, type KitIconName } from '../../../../kit/controls/iconFont';
import { useFillsDisplay } from '../../../../kit/controls/titleBar';
import { isHardwareConsole } from '../../../api/files/chooseFiles';
import type { MessageId } from '../../../foundation/messages/lookup';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useProductionText } from '../runner/productionText';
import { operatorAtom } from './operator';
import { LOGIN_ROUTE, ProductionRoute } from './ProductionRoute';
import { listPages } from './productionPages';
import { closeWindow } from './RunGuard';
import { SettingsEntries } from './SettingsEntries';
import { useOpenDoctorRoute, useTestedDevice } from './testedDevice';

/** The pages of the tool, its settings and its window. */
export function ProductionHeader() {
  const format = useProductionText();
  const navigate = useNavigate();
  const operator = useAtomValue(operatorAtom);
  const pages = listPages().filter(({ route }) => route !== ProductionRoute.aging);
  return (
    <header className="production-header">
      <h1>Production Tool</h1>
      <nav>
        {operator &&
          pages.map(({ route, titleId }) => (
            <NavLink key={route} to={`/${route}`}>
              {format({ id: titleId })}
            </NavLink>
          ))}
      </nav>
      {operator && <AgeingToolButton />}
      {operator && <SettingsEntries />}
      {operator && (
        <button type="button" data-command="sign-out" onClick={() => void navigate(`/${LOGIN_ROUTE}`)}>
          <span className="operator">{operator.employeeId}</span>&nbsp;{format({ id: 'production-login-exit' })}
        </button>
      )}
      <WindowControls />
    </header>
  );
}

/** Leads from the tests of a device to its ageing, and back to them. */
function AgeingToolButton() {
  const format = useProductionText();
  const navigate = useNavigate();
  const isInTool = useLocation().pathname === `/${ProductionRoute.aging}`;
  const device = useTestedDevice();
  const openDoctorRoute = useOpenDoctorRoute(device);
  if (!listPages().some(({ route }) => route === ProductionRoute.aging)) return null;
  return (
    <button
      type="button"
      data-command="ageing-tool"
      onClick={() => {
        if (isInTool && device) void openDoctorRoute();
        else void navigate(`/${isInTool ? ProductionRoute.doctor : ProductionRoute.aging}`);
      }}
    >
      {format({ id: isInTool ? 'production.layout.leaveTool' : 'production.layout.enterTool' })}
    </button>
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
      {isMaximized &&
        !isHardwareConsole() &&
        draw('common-operation-max-dropdown', 'frame-restore', () => bridge.winRestore())}
      {draw('production.layout.close', 'icon-close-line', closeWindow)}
    </>
  );
}
