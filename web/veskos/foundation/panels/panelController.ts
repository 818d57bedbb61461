type Operation = (...args: never[]) => unknown;

/** The operations of a mounted panel, by name. */
type Operations<Panel> = Record<keyof Panel, Operation>;

/**
 * Lets other code drive a panel. It can be made before the panel exists; until the panel installs an operation,
 * calling it does nothing and gives null.
 */
export type PanelController<Panel extends Operations<Panel>> = {
  readonly [Name in keyof Panel]: (...args: Parameters<Panel[Name]>) => ReturnType<Panel[Name]> | null;
} & {
  /** The operations that the panel has installed. */
  readonly proxy?: Partial<Panel>;
  /** Installs the panel's operations, in place of all earlier ones. They stay when the panel goes away. */
  __setProxy(proxy: Partial<Panel>): void;
};

export type PanelControllerClass<Panel extends Operations<Panel>> = new () => PanelController<Panel>;

export function definePanelController<Panel extends Operations<Panel>>(
  ...names: (keyof Panel)[]
): PanelControllerClass<Panel> {
  class Controller {
    proxy?: Partial<Panel>;

    constructor() {
      for (const name of names) {
        const forward: Operation = (...args) => {
          const operation = this.proxy?.[name];
          return operation ? operation(...args) : null;
        };
        Object.assign(this, { [name]: forward });
      }
    }

    __setProxy(proxy: Partial<Panel>): void {
      this.proxy = proxy;
    }
  }
  // The compiler cannot see the operations that the constructor adds.
  return Controller as unknown as PanelControllerClass<Panel>;
}
