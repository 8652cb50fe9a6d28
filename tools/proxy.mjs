/** The development server hands everything that is not the app to the local cloud. */
const target = `http://127.0.0.1:${process.env.LOCAL_CLOUD_PORT}`;

export default Object.fromEntries(
  ['/api', '/apiversion', '/socket', '/hardware', '/outside', '/test', '^/pro$', '/maps', '/viewer'].map((path) => [
    path,
    { target, ws: path === '/socket' || path === '/hardware' },
  ]),
);
