// Stands in for the maps service in the browser: it knows three addresses.
{
  // Each row becomes the line to match and its typed components; the first line reads "12 Maple
  // Street, Lehi, UT 84043".
  const places = [
    ['12', 'Maple Street', 'Lehi', 'UT', '84043'],
    ['480', 'Lakeview Drive', 'Austin', 'TX', '78701'],
    ['7', 'Harbor Lane', 'Portland', 'ME', '04101'],
  ].map(([number, street, town, region, postcode]) => ({
    line: `${number} ${street}, ${town}, ${region} ${postcode}`,
    address_components: Object.entries({
      street_number: number,
      route: street,
      locality: town,
      administrative_area_level_1: region,
      country: 'United States',
      postal_code: postcode,
    }).map(([type, name]) => ({ types: [type], long_name: name, short_name: name })),
  }));

  class Autocomplete {
    /**
     * The browser's own datalist shows the suggestions. It is tied to the input by a random id, so
     * that several inputs on one page stay apart.
     */
    constructor(input) {
      this.listeners = [];
      const list = document.createElement('datalist');
      list.id = `places-${crypto.randomUUID()}`;
      list.append(...places.map(({ line }) => new Option(line, line)));
      input.after(list);
      input.setAttribute('list', list.id);
      input.addEventListener('input', () => {
        // Only the full text of a line selects a place; any other text sets place back to
        // undefined and calls no listener.
        this.place = places.find(({ line }) => line === input.value);
        if (this.place) this.listeners.forEach((listener) => listener());
      });
    }

    /**
     * The event name is ignored: every listener runs on each selection.
     */
    addListener(_event, listener) {
      this.listeners.push(listener);
    }

    getPlace() {
      return this.place;
    }
  }

  window.google = { maps: { places: { Autocomplete } } };
}
