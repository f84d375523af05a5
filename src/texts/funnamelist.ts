/*
 * Turns one block of text into a list of boat names for each language, once, when the module is
 * first imported. The text is cut into lines and the lines into cells; the first line gives the
 * language ids and each later line gives one character. The last statement then turns the table on
 * its side, so that each id from `LANGS` gets its own column as an array. Row order carries over
 * unchanged, which lets a slot number chosen by `localFunSlots` be read by `funName` in whichever
 * of the lists the viewer's language asks for.
 */
import { LANGS, type LangId } from './languages';

/** One line is one character, worded in each language's own way. A line's place is its slot: never reorder. */
const CHARACTERS = `
en | lt | lv | it | pl | sv | el
Captain Dolphin | Kapitonas Delfinas | Kapteinis Delfīns | Capitan Delfino | Kapitan Delfin | Kapten Delfin | Καπετάν Δελφίνι
Jolly Penguin | Linksmas Pingvinas | Jautrais Pingvīns | Pinguino Allegro | Wesoły Pingwin | Glada Pingvinen | Χαρούμενος Πιγκουίνος
Bosun Crab | Bocmanas Krabas | Bocmanis Krabis | Nostromo Granchio | Bosman Krab | Båtsman Krabba | Λοστρόμος Κάβουρας
Brave Seagull | Drąsi Žuvėdra | Drosmīgā Kaija | Gabbiano Coraggioso | Dzielna Mewa | Modiga Måsen | Γενναίος Γλάρος
Sleepy Seal | Mieguistas Ruonis | Miegainais Ronis | Foca Dormigliona | Zaspana Foka | Sömniga Sälen | Νυσταγμένη Φώκια
Admiral Whale | Admirolas Banginis | Admirālis Valis | Ammiraglio Balena | Admirał Wieloryb | Amiral Val | Ναύαρχος Φάλαινα
Curious Otter | Smalsi Ūdra | Ziņkārīgais Ūdrs | Lontra Curiosa | Ciekawska Wydra | Nyfikna Uttern | Περίεργη Βίδρα
Dancing Octopus | Šokantis Aštuonkojis | Dejojošais Astoņkājis | Polpo Ballerino | Tańcząca Ośmiornica | Dansande Bläckfisken | Χορευτικό Χταπόδι
Speedy Swordfish | Greita Kardžuvė | Ātrā Zobenzivs | Pesce Spada Veloce | Szybki Miecznik | Snabba Svärdfisken | Γρήγορος Ξιφίας
Happy Starfish | Laiminga Jūrų Žvaigždė | Priecīgā Jūraszvaigzne | Stella Marina Felice | Radosna Rozgwiazda | Glada Sjöstjärnan | Χαρούμενος Αστερίας
Lucky Seahorse | Laimingas Jūrų Arkliukas | Laimīgais Jūraszirdziņš | Cavalluccio Fortunato | Szczęśliwy Konik Morski | Lyckliga Sjöhästen | Τυχερός Ιππόκαμπος
Gentle Turtle | Ramus Vėžlys | Mierīgais Bruņurupucis | Tartaruga Gentile | Łagodny Żółw | Snälla Sköldpaddan | Ευγενική Χελώνα
Pilot Pelican | Locmanas Pelikanas | Locis Pelikāns | Pilota Pellicano | Pilot Pelikan | Lots Pelikan | Πιλότος Πελεκάνος
Bouncy Frog | Šokli Varlė | Lecīgā Varde | Rana Saltellante | Skoczna Żaba | Studsiga Grodan | Πηδηχτούλης Βάτραχος
Cosy Snail | Jauki Sraigė | Omulīgais Gliemezis | Lumaca Serena | Przytulny Ślimak | Mysiga Snigeln | Ήρεμο Σαλιγκάρι
Sunny Duck | Saulėta Antis | Saulainā Pīle | Anatra Solare | Słoneczna Kaczka | Soliga Ankan | Ηλιόλουστη Πάπια
Proud Swan | Išdidi Gulbė | Lepnais Gulbis | Cigno Fiero | Dumny Łabędź | Stolta Svanen | Περήφανος Κύκνος
Clever Fox | Gudri Lapė | Gudrā Lapsa | Volpe Furbetta | Sprytny Lis | Kluriga Räven | Έξυπνη Αλεπού
Sailor Bear | Jūreivis Lokys | Jūrnieks Lācis | Orso Marinaio | Marynarz Miś | Matros Björn | Ναύτης Αρκούδος
Swift Hare | Vikrus Kiškis | Veiklais Zaķis | Lepre Scattante | Zwinny Zając | Kvicka Haren | Σβέλτος Λαγός
Wise Owl | Išmintinga Pelėda | Gudrā Pūce | Gufo Saggio | Mądra Sowa | Visa Ugglan | Σοφή Κουκουβάγια
Merry Herring | Linksma Silkė | Jautrā Siļķe | Aringa Allegra | Wesoły Śledź | Muntra Sillen | Κεφάτη Ρέγκα
Silver Salmon | Sidabrinė Lašiša | Sudraba Lasis | Salmone Argentato | Srebrny Łosoś | Silvriga Laxen | Ασημένιος Σολομός
Tiny Shrimp | Mažoji Krevetė | Mazā Garnele | Gamberetto Vispo | Mała Krewetka | Lilla Räkan | Μικρή Γαρίδα
Cadet Sparrow | Kadetas Žvirblis | Kadets Zvirbulis | Cadetto Passero | Kadet Wróbel | Kadett Sparv | Δόκιμος Σπουργίτης
Friendly Shark | Draugiškas Ryklys | Draudzīgā Haizivs | Squalo Amichevole | Przyjazny Rekin | Vänliga Hajen | Φιλικός Καρχαρίας
Singing Canary | Giesmininkė Kanarėlė | Dziedošais Kanārijputniņš | Canarino Canterino | Śpiewający Kanarek | Sjungande Kanariefågeln | Τραγουδιστό Καναρίνι
Busy Beaver | Darbštus Bebras | Čaklais Bebrs | Castoro Operoso | Pracowity Bóbr | Flitiga Bävern | Εργατικός Κάστορας
Cheerful Cormorant | Žvalus Kormoranas | Mundrais Kormorāns | Cormorano Gioioso | Pogodny Kormoran | Pigga Skarven | Κεφάτος Κορμοράνος
Shining Pearl | Spindintis Perlas | Mirdzošā Pērle | Perla Splendente | Lśniąca Perła | Skimrande Pärlan | Λαμπερό Μαργαριτάρι
Golden Anchor | Auksinis Inkaras | Zelta Enkurs | Ancora Dorata | Złota Kotwica | Gyllene Ankaret | Χρυσή Άγκυρα
Bright Lighthouse | Šviesus Švyturys | Gaišā Bāka | Faro Luminoso | Jasna Latarnia | Lysande Fyren | Φωτεινός Φάρος
Playful Wave | Žaisminga Banga | Rotaļīgais Vilnis | Onda Giocosa | Figlarna Fala | Lekfulla Vågen | Παιχνιδιάρικο Κύμα
Fresh Breeze | Gaivus Vėjelis | Svaigā Brīze | Brezza Frizzante | Rześka Bryza | Friska Brisen | Δροσερή Αύρα
Striped Spinnaker | Dryžuotas Spinakeris | Svītrainais Spinakers | Spinnaker Rigato | Pasiasty Spinaker | Randiga Spinnakern | Ριγέ Μπαλόνι
Trusty Rudder | Patikimas Vairas | Uzticamā Stūre | Timone Fidato | Wierny Ster | Trogna Rodret | Πιστό Τιμόνι
Crunchy Cookie | Traškus Sausainis | Kraukšķīgais Cepums | Biscotto Croccante | Chrupiące Ciastko | Krispiga Kakan | Τραγανό Μπισκότο
Sweet Pancake | Saldus Blynas | Saldā Pankūka | Frittella Dolce | Słodki Naleśnik | Söta Pannkakan | Γλυκιά Τηγανίτα
Warm Bun | Šilta Bandelė | Siltā Bulciņa | Brioche Calda | Ciepła Bułeczka | Varma Bullen | Ζεστό Κουλουράκι
Fluffy Muffin | Purus Keksiukas | Pūkainais Kēksiņš | Muffin Soffice | Puszysta Babeczka | Fluffiga Muffinen | Αφράτο Κεκάκι
Captain Cocoa | Kapitonas Kakava | Kapteinis Kakao | Capitan Cacao | Kapitan Kakao | Kapten Kakao | Καπετάν Κακάο
Admiral Apple | Admirolas Obuolys | Admirālis Ābols | Ammiraglio Mela | Admirał Jabłuszko | Amiral Äpple | Ναύαρχος Μήλο
Juicy Strawberry | Sultinga Braškė | Sulīgā Zemene | Fragola Succosa | Soczysta Truskawka | Saftiga Jordgubben | Ζουμερή Φράουλα
Skipper Lemon | Škiperis Citrina | Škiperis Citrons | Skipper Limone | Szyper Cytryna | Skeppare Citron | Σκίπερ Λεμόνι
Rolling Melon | Apvalus Melionas | Apaļā Melone | Melone Rotondo | Okrągły Melon | Runda Melonen | Στρογγυλό Πεπόνι
Minty Candy | Mėtinis Saldainis | Piparmētru Konfekte | Caramella alla Menta | Miętowy Cukierek | Mintiga Karamellen | Δροσερή Καραμέλα
Bobbing Buoy | Siūbuojantis Plūduras | Šūpojošā Boja | Boa Dondolante | Rozkołysana Boja | Guppande Bojen | Χορευτική Σημαδούρα
Clever Knot | Gudrus Mazgas | Viltīgais Mezgls | Nodo Ingegnoso | Sprytny Węzeł | Smarta Knopen | Έξυπνος Κόμπος
Ringing Bell | Skambus Varpelis | Skanīgais Zvans | Campana Squillante | Dźwięczny Dzwonek | Klingande Klockan | Ηχηρή Καμπάνα
True Compass | Tikslus Kompasas | Precīzais Kompass | Bussola Precisa | Celny Kompas | Säkra Kompassen | Σίγουρη Πυξίδα
Little Lantern | Mažas Žibintas | Mazā Laterna | Lanterna Allegra | Mały Lampion | Lilla Lyktan | Μικρό Φανάρι
Chatty Parrot | Plepi Papūga | Pļāpīgais Papagailis | Pappagallo Chiacchierone | Gadatliwa Papuga | Pratglada Papegojan | Φλύαρος Παπαγάλος
Bosun Badger | Bocmanas Barsukas | Bocmanis Āpsis | Nostromo Tasso | Bosman Borsuk | Båtsman Grävling | Λοστρόμος Ασβός
Cuddly Koala | Meili Koala | Mīlīgā Koala | Koala Coccolone | Przytulny Koala | Gosiga Koalan | Αγαπησιάρικο Κοάλα
Zippy Zebra | Dryžuotas Zebras | Svītrainā Zebra | Zebra Vivace | Pasiasta Zebra | Randiga Zebran | Ριγωτή Ζέβρα
Lookout Giraffe | Aukšta Žirafa | Garā Žirafe | Giraffa Vedetta | Wysoka Żyrafa | Långa Giraffen | Ψηλή Καμηλοπάρδαλη
Mighty Elephant | Stiprus Dramblys | Stiprais Zilonis | Elefante Possente | Silny Słoń | Starka Elefanten | Δυνατός Ελέφαντας
Plucky Lion | Narsus Liūtas | Drosmīgais Lauva | Leone Coraggioso | Odważny Lew | Modiga Lejonet | Γενναίο Λιοντάρι
Captain Tiger | Kapitonas Tigras | Kapteinis Tīģeris | Capitan Tigre | Kapitan Tygrys | Kapten Tiger | Καπετάν Τίγρης
Nimble Squirrel | Vikri Voverė | Veiklā Vāvere | Scoiattolo Agile | Zwinna Wiewiórka | Kvicka Ekorren | Σβέλτος Σκίουρος
Smiling Hedgehog | Linksmas Ežiukas | Smaidīgais Ezītis | Riccio Sorridente | Uśmiechnięty Jeż | Leende Igelkotten | Γελαστός Σκαντζόχοιρος
Busy Bee | Darbšti Bitė | Čaklā Bite | Ape Operosa | Pracowita Pszczoła | Flitiga Biet | Εργατική Μέλισσα
Dotted Ladybird | Taškuota Boružė | Punktotā Mārīte | Coccinella a Pois | Kropkowana Biedronka | Prickiga Nyckelpigan | Πιτσιλωτή Πασχαλίτσα
Colourful Butterfly | Spalvingas Drugelis | Krāsainais Taurenis | Farfalla Variopinta | Kolorowy Motyl | Färgglada Fjärilen | Πολύχρωμη Πεταλούδα
Darting Dragonfly | Greitas Laumžirgis | Žiglā Spāre | Libellula Guizzante | Żwawa Ważka | Pilsnabba Trollsländan | Σβέλτη Λιβελούλα
Tuneful Cricket | Muzikalus Svirplys | Muzikālais Circenis | Grillo Musicista | Muzykalny Świerszcz | Musikaliska Syrsan | Μουσικός Γρύλος
Sturdy Ant | Stipri Skruzdėlė | Stiprā Skudra | Formica Forzuta | Silna Mrówka | Starka Myran | Δυνατό Μυρμήγκι
Fearless Mouse | Bebaimė Pelytė | Bezbailīgā Pele | Topo Impavido | Nieustraszona Myszka | Orädda Musen | Άφοβο Ποντικάκι
Deckhand Cat | Jūreivis Katinas | Jūrnieks Runcis | Gatto Marinaio | Marynarz Kot | Matros Katt | Ναύτης Γάτος
Loyal Puppy | Ištikimas Šuniukas | Uzticīgais Kucēns | Cucciolo Fedele | Wierny Szczeniak | Trogna Valpen | Πιστό Κουτάβι
Galloping Pony | Šuoliuojantis Ponis | Auļojošais Ponijs | Pony Galoppante | Galopujący Kucyk | Galopperande Ponnyn | Ζωηρό Πόνυ
Woolly Lamb | Garbanotas Ėriukas | Sprogainais Jēriņš | Agnellino Riccioluto | Kędzierzawa Owieczka | Ulliga Lammet | Σγουρό Αρνάκι
Sprightly Goat | Žvali Ožkelė | Možā Kaziņa | Capretta Vispa | Żwawa Kózka | Pigga Geten | Ζωηρή Κατσίκα
Splashing Goose | Linksma Žąsis | Jautrā Zoss | Oca Giocherellona | Wesoła Gęś | Plaskande Gåsen | Κεφάτη Χήνα
Lieutenant Stork | Leitenantas Gandras | Leitnants Stārķis | Tenente Cicogna | Porucznik Bocian | Löjtnant Stork | Υποπλοίαρχος Πελαργός
Elegant Heron | Elegantiškas Garnys | Elegantais Gārnis | Airone Elegante | Elegancka Czapla | Eleganta Hägern | Κομψός Ερωδιός
Keen Kingfisher | Guvus Tulžys | Attapīgais Zivju Dzenītis | Martin Pescatore Vispo | Bystry Zimorodek | Alerta Kungsfiskaren | Άγρυπνη Αλκυόνα
Free Albatross | Laisvas Albatrosas | Brīvais Albatross | Albatro Libero | Swobodny Albatros | Fria Albatrossen | Ελεύθερο Άλμπατρος
Commodore Eagle | Komodoras Erelis | Komodors Ērglis | Commodoro Aquila | Komandor Orzeł | Kommendör Örn | Αρχιπλοίαρχος Αετός
Swooping Swallow | Greita Kregždė | Žiglā Bezdelīga | Rondine Veloce | Szybka Jaskółka | Snabba Svalan | Γοργό Χελιδόνι
Drumming Woodpecker | Darbštus Genys | Čaklais Dzenis | Picchio Tamburino | Pilny Dzięcioł | Trummande Hackspetten | Ρυθμικός Δρυοκολάπτης
Dreamy Jellyfish | Svajinga Medūza | Sapņainā Medūza | Medusa Sognatrice | Rozmarzona Meduza | Drömmande Maneten | Ονειροπόλα Μέδουσα
Shiny Seashell | Blizgi Kriauklė | Spožais Gliemežvāks | Conchiglia Lucente | Błyszcząca Muszla | Blanka Snäckan | Αστραφτερό Κοχύλι
Sunny Amber | Saulėtas Gintaras | Saulainais Dzintars | Ambra Solare | Słoneczny Bursztyn | Solvarma Bärnstenen | Ηλιόλουστο Κεχριμπάρι
Rosy Coral | Rausvas Koralas | Sārtais Korallis | Corallo Rosato | Różowy Koral | Rosiga Korallen | Ροδαλό Κοράλλι
Sandy Castle | Smėlio Pilis | Smilšu Pils | Castello Sabbioso | Piaskowy Zamek | Sandiga Slottet | Αμμουδένιο Κάστρο
Cheery Paddle | Smagus Irklas | Možais Airis | Remo Allegro | Dziarskie Wiosło | Glada Åran | Κεφάτο Κουπί
Lucky Pebble | Laimingas Akmenėlis | Laimīgais Olis | Sassolino Fortunato | Szczęśliwy Kamyk | Lyckliga Kiselstenen | Τυχερό Βοτσαλάκι
Bright Rainbow | Ryški Vaivorykštė | Košā Varavīksne | Arcobaleno Vivace | Barwna Tęcza | Klara Regnbågen | Φωτεινό Ουράνιο Τόξο
Fluffy Cloud | Pūkuotas Debesėlis | Pūkainais Mākonītis | Nuvola Soffice | Puszysta Chmurka | Ulliga Molnet | Αφράτο Συννεφάκι
Daring Dinghy | Narsi Valtelė | Drosmīgā Laiviņa | Barchetta Audace | Dzielna Łódka | Modiga Jollen | Γενναία Βαρκούλα
Fluttering Pennant | Plevėsuojanti Vėliavėlė | Plīvojošais Vimpelis | Bandierina Svolazzante | Powiewający Proporczyk | Fladdrande Vimpeln | Χαρούμενο Σημαιάκι
Skipper Hamster | Škiperis Žiurkėnas | Škiperis Kāmis | Skipper Criceto | Szyper Chomik | Skeppare Hamster | Σκίπερ Χάμστερ
Navigator Raccoon | Šturmanas Meškėnas | Stūrmanis Jenots | Navigatore Procione | Nawigator Szop | Styrman Tvättbjörn | Πλοηγός Ρακούν
Hopping Kangaroo | Šokli Kengūra | Lecīgais Ķengurs | Canguro Saltellante | Skoczny Kangur | Skuttande Kängurun | Ζωηρό Καγκουρό
Calm Moose | Ramus Briedis | Rāmais Alnis | Alce Tranquillo | Spokojny Łoś | Lugna Älgen | Ήρεμη Άλκη
Lieutenant Waffle | Leitenantas Vaflis | Leitnants Vafele | Tenente Waffle | Porucznik Gofr | Löjtnant Våffla | Υποπλοίαρχος Βάφλα
Happy Cherry | Linksma Vyšnia | Priecīgais Ķirsis | Ciliegia Felice | Radosna Wisienka | Glada Körsbäret | Χαρούμενο Κεράσι
Fizzy Lemonade | Putojantis Limonadas | Dzirkstošā Limonāde | Limonata Frizzante | Musująca Lemoniada | Bubblande Lemonaden | Δροσερή Λεμονάδα
Commodore Panda | Komodoras Panda | Komodors Panda | Commodoro Panda | Komandor Panda | Kommendör Panda | Αρχιπλοίαρχος Πάντα
`;

/**
 * The trim has to come before the split: the text opens and closes with a line break, and without
 * the trim the header would be a single empty cell and the last row an empty one. Cells part only
 * at a bar with one space on either side, so "Konik Morski" keeps its inner space. A cell left out
 * moves the rest of its row one language to the left and leaves the last column undefined. Adding
 * a row, even at the end, also matters: `localFunSlots` takes its hash modulo the number of rows,
 * so boats would move to other names.
 */
const [header, ...rows] = CHARACTERS.trim()
  .split('\n')
  .map((line) => line.split(' | '));

/** Made-up boat names by language: entry i is the same character in every list. */
export const FUN_NAMES = Object.fromEntries(
  LANGS.map(({ id }) => {
    // The column is found by the id in the header, so the languages may stand in another order
    // here than in `LANGS`; for 'lt' it is 1. Each id in `LANGS` needs its column: for one that is
    // absent `indexOf` gives -1, and `row[-1]` is undefined in each row. The compiler would not
    // notice, because the `!` marks and the cast below vouch for the result.
    const column = header!.indexOf(id);
    // The header was split off already, so entry 0 is the first character: for 'lt', `rows[0][1]`
    // is "Kapitonas Delfinas", and `FUN_NAMES.en[0]` is "Captain Dolphin". The pairs become a
    // plain object, which also inherits names such as `toString`; that is why `funName` asks
    // `Object.hasOwn` before it looks up a language.
    return [id, rows.map((row) => row[column]!)];
  }),
) as unknown as Record<LangId, readonly string[]>;
