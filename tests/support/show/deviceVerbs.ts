import type { Hands } from './hands';

/** What an operator does on the device page. */
export function deviceVerbs({ page, click, answer, tick, chooseFromMenu, untilGone }: Hands) {
  const enter = (sn: string) => click(`[data-sn=${sn}] .enter`);
  return {
    enter,

    async logIn(sn: string, password: string): Promise<void> {
      await enter(sn);
      await click('[data-command=logIn]');
      await answer('#login-password', password);
      await untilGone('[role=dialog]');
    },

    /** Creates a project, which is then the open one. */
    async createProject(name: string, snList: readonly string[]): Promise<void> {
      await chooseFromMenu('#project', 'New project');
      await page.locator('#project-name').fill(name);
      for (const sn of snList) await tick(sn);
      await click('[role=dialog] .ant-btn-primary');
      await untilGone('[role=dialog]');
    },
  };
}
