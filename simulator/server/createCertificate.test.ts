/*
 * Checks a generated certificate twice: by its own fields, and in a real TLS handshake on the
 * loopback address.
 */
import { createPrivateKey, X509Certificate } from 'node:crypto';
import { once } from 'node:events';
import { createServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { connect } from 'node:tls';
import { expect, onTestFinished, test } from 'vitest';
import { createCertificate } from './createCertificate';

test('a client that trusts the certificate accepts it for its own address only', async () => {
  const { key, cert } = createCertificate('127.0.0.1');
  const certificate = new X509Certificate(cert);
  // Verifying with its own public key shows that the certificate is signed by itself.
  expect(certificate.verify(certificate.publicKey)).toBe(true);
  expect(certificate.checkPrivateKey(createPrivateKey(key))).toBe(true);

  const server = createServer({ key, cert });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  // The client never hangs up, and `close` alone would leave its connection open.
  onTestFinished(() => void server.close().closeAllConnections());
  const { port } = server.address() as AddressInfo;
  // With the certificate as its own authority, a failed check emits `error`, which makes `once`
  // reject.
  await once(connect({ host: '127.0.0.1', port, ca: cert }), 'secureConnect');
  expect(certificate.checkIP('127.0.0.1')).toBe('127.0.0.1');
  expect(certificate.checkIP('127.0.0.2')).toBeUndefined();
});
