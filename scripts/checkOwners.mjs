// Refuses state of a module that nobody owns. What belongs to a device, the project or the connection is made by
// `ownedBy`, and so ends with that; it would act on the next one otherwise. It checks the folder that it is started in.
import { readdirSync, readFileSync } from 'node:fs';

/** The rooms whose state is checked. */
const ROOMS = ['device', 'devices', 'inputs', 'layers', 'scenes', 'screens', 'workspace'];

/** The state that needs no owner, by the reason. Each line names a file and what it keeps. */
const WITHOUT_OWNER = {
  'is made anew of the stores whenever these change': [
    'device/core/modelStores.ts useConsoleDeviceListStore allModalStore',
    'device/core/uniformStatusStore.ts useDeviceUniformStatusStore',
    'inputs/sources/inputSourceStore.ts useInputSourceStore',
    'layers/assess/plugin/followAssessPlugins.ts needed',
    'layers/layerEditorStore.ts LayerEditorStore',
    'layers/lostSources.ts lostSourcesOnAirAtom',
    'layers/screenLayers.ts layersByScreen changedGuids',
    'scenes/list/presets.ts presetsAtom devices',
    'screens/canvas/screenSizeMap.ts screenSizeMapAtom',
    'screens/led/loadLedScreens.ts freeShares',
    'screens/model/followScreens.ts devices sharesBySn',
    'screens/model/screenSelection.ts lastMarks isHeld',
    'screens/stores/screenStore.ts useScreenStore',
    'workspace/canvas/scene/osdTicks.ts osdTickAtom',
    'workspace/canvas/scene/screenPaging.ts screenPagingAtom',
    'workspace/mainLayout/shownDevices.ts listed',
  ],
  'lasts as long as a view, a gesture or a stream': [
    'device/echo/sourceStills.ts wishes',
    'device/levers/leverCheck.ts running',
    'device/link/linkGroupStore.ts useLinkGroupStore',
    'device/reports/reportBus.ts underWay',
    'device/settings/deskControls.ts panel sendPanel isWaiting boundControls',
    'devices/home/dialogs/openDialog.ts openDialogAtom',
    'inputs/live/VideoEchoManager.ts echoes echoObstaclesAtom',
    'inputs/live/followVideoFrames.ts followed movedOn isCalm',
    'inputs/live/livePictures.ts liveStreamsAtom',
    'layers/assess/plugin/moduleFrame.ts worker',
    'layers/attributes/openColourPick.ts openPick',
    'layers/multiviewer/editedMultiviewer.ts activeScreenGuidAtom',
    'layers/osd/moveOsdPicture.ts hand',
    'layers/osd/osdSetting.ts inHand',
    'screens/canvas/ScreenCanvasController.ts controllers',
    'workspace/canvas/canvasHost.ts canvasHostAtom canvasScaleAtom isDraggingLayersAtom',
    'workspace/sources/pressSource.ts cancelPress',
    'workspace/sources/sourcePanelStore.ts useSourcePanelStore',
    'workspace/wall/edit/cabinetModel.ts cabinetModelsAtom',
  ],
  'counts or orders requests until these are answered': [
    'device/project/findDevices.ts last waiting',
    'device/project/occupation.ts lastRequests',
    'device/project/projectActions.ts unsettled',
    'device/project/projectLoads.ts entries',
    'device/project/smallDevices.ts refreshes',
    'device/project/userAccounts.ts requests answers',
    'device/project/virtualDeviceList.ts loading',
    'device/project/virtualDevices.ts startingDevicesAtom',
    'device/reread/drawnAhead.ts gestureCounts',
    'device/utils/xml/cache.ts opening deletion',
    'device/utils/xml/loadDescription.ts runningLoads',
    'devices/attributes/chooseConnector.ts newestPort',
    'devices/maintain/firmware/maintainVersion.ts pending',
    'devices/sdiMatrix/sdiMatrixStore.ts askedSn',
    'devices/sourceBackup/sourceBackupStore.ts queueStepsAtom',
    'layers/actions/editsUnderWay.ts beginning',
    'layers/actions/selectLayers.ts isOutdated',
    'layers/actions/selectWhenMade.ts lastSelection',
    'layers/actions/windowsAhead.ts aheads',
    'layers/assess/plugin/loadAssessPlugin.ts newestLoads',
    'layers/attributes/openColourPick.ts showing',
    'layers/liveBkg/saveLiveBkg.ts savingLock',
    'layers/presets/layerPresetList.ts reading isAskedAgain',
    'layers/reports/hotBackupMutex.ts restored',
    'layers/reports/osdReports.ts readsAgain',
    'screens/led/loadLedScreens.ts changesUnderway isReadingOwed',
    'screens/lifecycle/emptyScreens.ts creations',
    'screens/testPattern/testPatternParams.ts running',
    'workspace/wall/edit/swiftLayout.ts layoutBeingSent',
  ],
  'ends by an `atEnd` beside it, which has more to do': [
    'layers/actions/layerRefs.ts living',
    'layers/actions/layerWindows.ts open',
    'layers/attributes/keyFrameSection.ts endTimers',
    'layers/gallery/galleryImportStore.ts useGalleryImportStore',
    'layers/gallery/galleryStore.ts useGalleryStore',
    'layers/gallery/galleryTransfers.ts stoppers',
    'layers/history/layerHistory.ts isUnderHand layerHistoryAtom',
    'layers/liveBkg/liveBkgEditStore.ts useLiveBkgEditStore',
    'layers/liveBkg/saveLiveBkg.ts unanswered',
    'scenes/switching/Turn.ts turnsAtom',
    'scenes/switching/tbarTravel.ts current turn settings unconfirmed',
    'screens/led/loadLedScreens.ts restTimers',
    'screens/mosaic/outputQuestion.ts outputQuestionAtom',
    'workspace/wall/correction/readCoefficients.ts known',
    'workspace/wall/edit/swiftLayout.ts swiftLayoutAtom mappedCanvasesAtom',
  ],
  'is how the operator wants to see or repeat things': [
    'device/sources/sourceTabs.ts sourceTabAtom',
    'devices/attributes/InterfacePanel.tsx inputTabAtom outputTabAtom',
    'devices/rearPanel/useDevicePanelConfig.ts panelLayoutAtom',
    'inputs/live/echoSwitches.ts projectEchoAtom deviceEchoAtom',
    'scenes/panel/scenePanel.ts isScenePanelOpenAtom',
    'screens/model/screenView.ts screenViewStateAtom',
    'workspace/attributes/layerAttrTabs.ts currentLayerAttrTabAtom',
    'workspace/canvas/canvasHost.ts isGridShownAtom',
    'workspace/canvas/overlay/LedTopBar.tsx cabinetViewsAtom',
    'workspace/wall/page/wallCommands.ts copied',
    'workspace/wall/viewOptions.ts viewOptionsAtom',
  ],
  'is still to be sent or saved, also when a device comes back': [
    'devices/home/notices/useSelfTestAlert.ts selfTestAlertsAtom',
    'devices/maintain/boxMaintainPresenter.ts useBoxMaintain',
    'workspace/wall/correction/correctionActions.ts useCorrection',
    'workspace/wall/edit/emptyPlaces.ts emptyPlacesAtom isLoaded',
    'workspace/wall/edit/wallEdits.ts unsentCanvasesAtom',
  ],
  'is the same for every project': [
    'device/capabilities/screenFeatures.ts loggedWarnings',
    'device/core/accessToken.ts known',
    'device/featureFiles/auxNames.ts customAuxNames',
    'device/featureFiles/deviceFeatures.ts deviceFeatures running',
    'device/pictures/devicePictures.ts largestSidePx pictureRevisionAtom',
    'device/pictures/pictureAddress.ts pictureImportsAtom',
    'device/project/userAccounts.ts useUserModeStore',
    'device/project/virtualDeviceList.ts virtualDevicesAtom',
    'device/reports/latestReports.ts kept',
    'device/utils/xml/XmlUtils.ts consoleDescription',
    'device/utils/xml/sharedMaps.ts maps',
    'devices/consoleSettings/basicInfo/consoleClock.ts consoleClockAtom',
    'devices/consoleSettings/light/consoleLights.ts consoleLightsAtom',
    'devices/home/branding/useCustomJson.ts useCustomJsonStore',
    'devices/home/frame/SideNavigation.tsx ALWAYS_OPEN',
    'devices/schedule/log/usePlanHistory.ts NONE',
    'layers/assess/context/askPlugin.ts notReadyLogs',
    'layers/assess/plugin/openModule.ts endedFiles',
    'layers/osd/osdFonts.ts entries fontRevisionAtom',
    'layers/osd/serviceClock.ts clockDiffAtom',
    'scenes/switching/tbarTravel.ts tbarDirectionAtom',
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

/** What a module can keep. A plain number only counts. */
const CELL =
  /^(?:export )?(?:let (\w+)\b(?! = \d+;)|const (\w+)(?:: (?!Readonly|readonly)[^=]+)? = (?:new (?:Map|Set)(?:<.*>)?\(\)|create(?:Atom|Store)?[<(]))/gm;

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
