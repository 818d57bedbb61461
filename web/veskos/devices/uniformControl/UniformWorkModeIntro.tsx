import { useFormatMessage } from '../../foundation/ui/PageLanguage';

/** The numbers of the nodes as they lie in the drawing, whose second row runs back. */
const NODES = [0, 1, 2, 5, 4, 3];

/** The explanation of uniform control, and of how the devices have to be cabled for it. */
export function UniformWorkModeIntro({ deviceType }: { deviceType: string }) {
  const formatMessage = useFormatMessage();
  return (
    <section className="intro">
      <h2>{formatMessage({ id: 'common-work-mode' })}</h2>
      <p>{formatMessage({ id: 'device-advanced-joint-control-tips' })}</p>
      <h3>
        {deviceType} {formatMessage({ id: 'device-uniform-bkg' })}
      </h3>
      <ol className="nodes">
        {NODES.map((node) => (
          <li key={node} data-node={node}>
            {node === 0
              ? formatMessage({ id: 'device-main-node' })
              : `${formatMessage({ id: 'device-follow-node' })}${node}`}
          </li>
        ))}
      </ol>
    </section>
  );
}
