// Refuses state of a module that nobody owns. What belongs to a device, the project or the connection is made by
// `ownedBy`, and so ends with that; it would act on the next one otherwise. It checks the folder that it is started in.
import { readdirSync, readFileSync } from 'node:fs';

/** The rooms whose state is checked. */
const ROOMS = ['inputs', 'screens', 'workspace'];

/** The state that needs no owner, by the reason. Each line names a file and what it keeps. */
const WITHOUT_OWNER = {
  'is made anew of the stores whenever these change': [
    'inputs/sources/inputSourceStore.ts useInputSourceStore',
    'screens/canvas/screenSizeMap.ts screenSizeMapAtom',
    'screens/led/loadLedScreens.ts freeShares',
    'screens/model/followScreens.ts devices sharesBySn heldBack',
    'screens/model/screenSelection.ts lastMarks isHeld ownChoiceStandsUntilMs',
    'screens/stores/screenStore.ts useScreenStore',
    'workspace/canvas/scene/osdTicks.ts osdTickAtom',
    'workspace/canvas/scene/screenPaging.ts screenPagingAtom',
    'workspace/mainLayout/shownDevices.ts listed',
  ],
  'lasts as long as a view, a gesture or a stream': [
    'inputs/live/VideoEchoManager.ts echoes echoObstaclesAtom',
    'inputs/live/followVideoFrames.ts followed movedOn lastTimeMs isCalm',
    'inputs/live/livePictures.ts liveStreamsAtom',
    'screens/canvas/ScreenCanvasController.ts controllers',
    'workspace/canvas/canvasHost.ts canvasHostAtom canvasScaleAtom isDraggingLayersAtom',
    'workspace/sources/pressSource.ts cancelPress',
    'workspace/sources/sourcePanelStore.ts useSourcePanelStore',
    'workspace/wall/edit/cabinetModel.ts cabinetModelsAtom',
  ],
  'counts or orders requests until these are answered': [
    'screens/blending/overlapSettings.ts runningCount',
    'screens/led/cabinetGroups.ts newest',
    'screens/led/loadLedScreens.ts changesUnderway changesAnswered isReadingOwed',
    'screens/lifecycle/emptyScreens.ts creations',
    'screens/mosaic/runScreenMosaicTask.ts queues',
    'screens/mosaic/setEdgeFusionMode.ts runningCount',
    'screens/testPattern/testPatternParams.ts running',
    'workspace/wall/edit/swiftLayout.ts layoutBeingSent',
  ],
  'ends by an `atEnd` beside it, which has more to do': [
    'screens/led/loadLedScreens.ts restTimers',
    'screens/mosaic/outputQuestion.ts outputQuestionAtom',
    'workspace/wall/correction/readCoefficients.ts known',
    'workspace/wall/edit/swiftLayout.ts swiftLayoutAtom mappedCanvasesAtom',
  ],
  'is how the operator wants to see or repeat things': [
    'inputs/live/echoSwitches.ts projectEchoAtom deviceEchoAtom',
    'screens/model/screenView.ts screenViewStateAtom',
    'workspace/attributes/layerAttrTabs.ts currentLayerAttrTabAtom',
    'workspace/canvas/canvasHost.ts isGridShownAtom',
    'workspace/canvas/overlay/LedTopBar.tsx cabinetViewsAtom',
    'workspace/wall/page/wallCommands.ts copied',
    'workspace/wall/viewOptions.ts viewOptionsAtom',
  ],
  'is still to be sent or saved, also when a device comes back': [
    'workspace/wall/correction/correctionActions.ts useCorrection',
    'workspace/wall/edit/emptyPlaces.ts emptyPlacesAtom isLoaded',
    'workspace/wall/edit/wallEdits.ts unsentCanvasesAtom',
  ],
  'is the same for every project': [
    'screens/lifecycle/screenKeys.ts freeKeys',
    'screens/settings/ledScreenSettings.ts undescribed',
    'screens/testPattern/testPatternParams.ts paramsByType',
    'workspace/canvas/drawing/drawOsdText.ts kept',
    'workspace/canvas/drawing/openWebGlRenderer.ts spare',
    'workspace/wall/diagram/Letters.ts kept',
    'workspace/wall/diagram/createWallRenderer.ts keptTexture',
    'workspace/wall/diagram/paintWall.ts packed',
  ],
};

const CELL =
  /^(?:export )?(?:let (\w+)|const (\w+)(?:: (?!Readonly|readonly)[^=]+)? = (?:new (?:Map|Set)(?:<.*>)?\(\)|create(?:Atom|Store)?[<(]))/gm;

const known = new Set(
  Object.values(WITHOUT_OWNER).flatMap((lines) =>
    lines.flatMap((line) => {
      const [file, ...names] = line.split(' ');
      return names.map((name) => `${file} ${name}`);
    }),
  ),
);
const files = ROOMS.flatMap((room) =>
  readdirSync(`web/veskos/${room}`, { recursive: true }).map((file) => `${room}/${file.replaceAll('\\', '/')}`),
).filter((file) => /(?<!\.test)\.tsx?$/.test(file));
const found = new Set(
  files.flatMap((file) =>
    Array.from(readFileSync(`web/veskos/${file}`, 'utf8').matchAll(CELL), (match) => `${file} ${match[1] ?? match[2]}`),
  ),
);

const flaws = [
  ...[...found].filter((cell) => !known.has(cell)).map((cell) => `${cell}: whose is it? See api/stores/owners.ts`),
  ...[...known].filter((cell) => !found.has(cell)).map((cell) => `${cell}: is no such state any more`),
];
for (const flaw of flaws) console.error(flaw);
if (files.length === 0) console.error('No file was read, so nothing was checked.');
else console.log(`${files.length} files read, ${flaws.length} refused.`);
process.exitCode = files.length === 0 || flaws.length > 0 ? 1 : 0;
