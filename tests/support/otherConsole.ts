import { expect } from 'vitest';
import type { Form, Reply } from '../../simulator/model/command';
import type { SimulatedService } from '../../simulator/SimulatedService';
import { toQueryString } from '../../web/veskos/api/client/toQueryString';
import type { Body, Data, EndpointName, Query } from '../../web/veskos/api/contract/index';

interface Request<Name extends EndpointName> {
  sn?: string;
  guid?: string;
  body?: Body<Name>;
  query?: Query<Name>;
  form?: Form;
  /** The number of the request, as every console gives it. */
  seq?: number;
}

export type OtherConsole = ReturnType<typeof createOtherConsole>;

/** Acts for somebody else who operates the same devices. No fault meets their requests. */
export function createOtherConsole(service: SimulatedService) {
  function device(sn: string) {
    const found = service.state.devices[sn];
    if (!found) throw new Error(`There is no device ${sn}.`);
    return found;
  }

  /** Sends a request that may be refused. */
  function tryOther<Name extends EndpointName>(name: Name, { sn, guid, body, query, form, seq }: Request<Name> = {}) {
    const { ip, port } = sn ? device(sn).baseInfo : {};
    return service.carryOut({
      name,
      body: structuredClone(body),
      form,
      query: new URLSearchParams(toQueryString(query)),
      headers: {
        source: 'other',
        ...(guid && { guid }),
        ...(seq && { seq: String(seq) }),
        ...(ip && { ip, port: String(port) }),
      },
    }) as Reply;
  }

  /** Sends a request that must be taken. */
  function other<Name extends EndpointName>(name: Name, request?: Request<Name>) {
    const reply = tryOther(name, request);
    expect(reply, name).toMatchObject({ code: 0 });
    return JSON.parse(JSON.stringify(reply.data ?? null)) as Data<Name>;
  }

  /** Sends a request to one device, which must be taken. */
  const send = <Name extends EndpointName>(sn: string, name: Name, body: Body<Name>, form?: Form) =>
    void other(name, { sn, body, form });

  return { device, tryOther, other, send };
}
