import type { ProjectRecord } from '../../../web/veskos/foundation/types/device';
import type { Endpoints } from '../endpoint';

export const projectEndpoints: Endpoints = {
  'GET vexhub/project'({ state }): { list: ProjectRecord[] } {
    const devices = Object.values(state.devices).map(({ baseInfo }) => baseInfo);
    const listDevices = (identify: string) => devices.filter(({ projectInfo }) => projectInfo.identify === identify);
    return {
      list: state.projects.map((project) => ({
        ...project,
        snList: listDevices(project.identify).map(({ sn }) => sn),
      })),
    };
  },
};
