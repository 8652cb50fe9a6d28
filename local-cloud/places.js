/**
 * Stands in for the address suggestions of the maps service, which the app loads as a script. Offers a few made-up
 * addresses below the text field; typing or choosing one of them counts as choosing a place.
 */
{
  const addresses = [
    ['12', 'Maple Street', 'Burlington', 'VT', '05401'],
    ['3', 'Shore Road', 'Greensboro', 'VT', '05841'],
    ['480', 'Juniper Avenue', 'Boulder', 'CO', '80304'],
  ];
  const text = ([number, street, city, state, code]) => `${number} ${street}, ${city}, ${state} ${code}`;
  const part = (type, long_name, short_name = long_name) => ({ types: [type], long_name, short_name });
  const toPlace = ([number, street, city, state, code]) => ({
    address_components: [
      part('street_number', number),
      part('route', street),
      part('locality', city),
      part('administrative_area_level_1', state),
      part('country', 'United States', 'US'),
      part('postal_code', code),
    ],
  });

  class Autocomplete {
    constructor(field) {
      this.place = {};
      this.listeners = [];
      const list = document.createElement('datalist');
      list.id = `places-${document.querySelectorAll('datalist').length}`;
      list.append(...addresses.map((address) => new Option(text(address))));
      field.after(list);
      field.setAttribute('list', list.id);
      field.addEventListener('input', () => {
        const chosen = addresses.find((address) => text(address) === field.value);
        if (!chosen) return;
        this.place = toPlace(chosen);
        for (const listener of this.listeners) listener();
      });
    }
    setFields() {}
    addListener(event, listener) {
      if (event === 'place_changed') this.listeners.push(listener);
      return { remove: () => this.listeners.splice(this.listeners.indexOf(listener), 1) };
    }
    getPlace() {
      return this.place;
    }
  }

  window.google = { maps: { places: { Autocomplete }, importLibrary: async () => ({ Autocomplete }) } };
  window[new URL(document.currentScript.src).searchParams.get('callback')]?.();
}
