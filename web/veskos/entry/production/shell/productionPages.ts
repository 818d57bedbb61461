import type { ComponentType } from 'react';
import { PRODUCTION_BOARD_APP_NAME } from '../../../foundation/config/pageKeys';
import { cfg } from '../../../foundation/config/runtimeConfig';
import { CONSOLE_RUNTIMES, isRuntimeIn } from '../../../foundation/config/runtimeGroups';
import type { MessageId } from '../../../foundation/messages/lookup';
import { onDemand } from '../../onDemand';
import { ProductionRoute } from './ProductionRoute';

interface ProductionPage {
  route: ProductionRoute;
  titleId: MessageId;
  Content: ComponentType;
  /** Whether the page tests the hardware console that the tool runs on. */
  isOfConsole?: true;
}

/** Every page of the test tool. A row gives a page its route and its place in the header. */
const PRODUCTION_PAGES: readonly ProductionPage[] = [
  {
    route: ProductionRoute.doctor,
    titleId: 'production-device-check-connected-device',
    Content: onDemand(async () => (await import('../device/DoctorPage')).DoctorPage),
  },
  {
    route: ProductionRoute.aging,
    titleId: 'production.layout.enterTool',
    Content: onDemand(async () => (await import('../aging/AgeingPage')).AgeingPage),
  },
  {
    route: ProductionRoute.agingAutoTest,
    titleId: 'nav-console-agingAutoTest',
    Content: onDemand(async () => (await import('../aging/AgeingPage')).AgeingAutoTestPage),
  },
  {
    route: ProductionRoute.boardTest,
    titleId: 'nav-console-boardTest',
    Content: onDemand(async () => (await import('../board/BoardPages')).BoardTestPage),
  },
  {
    route: ProductionRoute.autoTest,
    titleId: 'nav-console-autoTest',
    Content: onDemand(async () => (await import('../board/BoardPages')).AutoTestPage),
  },
  {
    route: ProductionRoute.powerTest,
    titleId: 'nav-console-powerTest',
    Content: onDemand(async () => (await import('../power/PowerTestPage')).PowerTestPage),
  },
  {
    route: ProductionRoute.consoleMachine,
    titleId: 'nav-console-machine',
    Content: onDemand(async () => (await import('../console/ConsolePages')).ConsoleMachinePage),
    isOfConsole: true,
  },
  {
    route: ProductionRoute.consoleBareMetal,
    titleId: 'nav-console-bareMetal',
    Content: onDemand(async () => (await import('../console/ConsolePages')).ConsoleBareMetalPage),
    isOfConsole: true,
  },
  {
    route: ProductionRoute.consoleMaintenance,
    titleId: 'nav-console-mintenance',
    Content: onDemand(async () => (await import('../console/ConsolePages')).ConsoleMaintenancePage),
    isOfConsole: true,
  },
  {
    route: ProductionRoute.consoleAging,
    titleId: 'nav-console-aging',
    Content: onDemand(async () => (await import('../console/ConsolePages')).ConsoleAgeingPage),
    isOfConsole: true,
  },
];

export const isOnConsole = () => isRuntimeIn(CONSOLE_RUNTIMES, cfg.runtime);

export const listPages = () => PRODUCTION_PAGES.filter(({ isOfConsole }) => !isOfConsole || isOnConsole());

/** The page that opens after the login: that of the board tests where the tool was started for these. */
export function getFirstRoute(): ProductionRoute {
  const isForBoards = new URLSearchParams(location.search).get('app') === PRODUCTION_BOARD_APP_NAME;
  const wanted = isForBoards
    ? ProductionRoute.boardTest
    : isOnConsole()
      ? ProductionRoute.consoleMachine
      : ProductionRoute.doctor;
  return listPages().find(({ route }) => route === wanted)?.route ?? ProductionRoute.doctor;
}
