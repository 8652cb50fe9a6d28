/** The address of a device's own HTTP server. */
export class WiFiServerConfig {
  constructor(private readonly address: { protocol: string; host: string; port: number }) {}

  getBaseUrl(): string {
    const { protocol, host, port } = this.address;
    return `${protocol}://${host}:${port}`;
  }

  /** The route may come with or without its leading slash. */
  getCompleteUrl(route: string): string {
    return `${this.getBaseUrl()}/${route.replace(/^\//, '')}`;
  }
}
